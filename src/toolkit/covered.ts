import { ref } from 'vue';

/** Nothing of the page may be seen, used or opened, and all of it waits as it is: whoever it belongs to has gone. */
export const isCovered = ref(false);
