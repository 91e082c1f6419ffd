import { ref } from 'vue';

/** True while the whole page is hidden and can't be used, because its user is signed out. Its state is kept for their
 *  return. */
export const isCovered = ref(false);
