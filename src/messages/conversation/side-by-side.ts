let wide: MediaQueryList | undefined;

/** Media query for screens that have space for the list beside the open conversation. */
export const sideBySide = (): MediaQueryList => {
  wide ??= matchMedia('(min-width: 1100px)');
  return wide;
};
