import { ref } from 'vue';

/** True while the whole page is hidden, because its user is signed out. */
export const isCovered = ref(false);
