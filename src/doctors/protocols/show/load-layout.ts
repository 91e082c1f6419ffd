/** Brings the compiler of markup along, so it stays a file of its own. */
export const loadLayout = () => import('./ProtocolLayout.vue');
