import { ref } from 'vue';

/** True while the whole page is hidden and can't be used, because its user is signed out. The page keeps its state, so
 *  that the user can go on after signing in again. */
export const isCovered = ref(false);
