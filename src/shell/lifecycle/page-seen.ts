/** Resolves when nothing covers the page any more. What the first look doesn't need comes after it. */
export const isPageSeen = new Promise<unknown>((resolve) =>
  // Tests of the start have no page.
  globalThis.addEventListener?.('bodyDisplay', resolve, { once: true }),
);
