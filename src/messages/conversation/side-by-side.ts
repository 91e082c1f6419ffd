/** Screens that have room for the list beside the open conversation. */
export const sideBySide = () => matchMedia('(min-width: 1100px)');
