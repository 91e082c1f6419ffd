let wide: MediaQueryList | undefined;

/** Screens that have room for the list beside the open conversation. */
export const sideBySide = (): MediaQueryList => {
  wide ??= matchMedia('(min-width: 1100px)');
  return wide;
};
