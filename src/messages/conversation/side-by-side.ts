let wide: MediaQueryList | undefined;

/** Media query for screens that are wide enough to show the list of conversations beside the open conversation. */
export const sideBySide = (): MediaQueryList => {
  wide ??= matchMedia('(min-width: 1100px)');
  return wide;
};
