/** The site has a file of this page no more. Whoever needs the file waits for the answer. `askedAt` is by the page's own
 *  clock. */
export const missingFile: { explain?: (askedAt: number) => Promise<void> } = {};
