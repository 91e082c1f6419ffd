/** Returns an icon that consists of a single line, in the colour of the surrounding text. */
export const sign = (path: string): string =>
  `<svg viewBox="0 0 24 24" fill="none" stroke="currentColor" stroke-width="2" stroke-linejoin="round"><path d="${path}"/></svg>`;
