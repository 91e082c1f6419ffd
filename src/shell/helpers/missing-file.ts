/** The site has a file of this page no more. Whoever needs the file waits for the answer. `askedAt` is by the page's own
 *  clock. */
export const missingFile: { explain?: (askedAt: number) => Promise<void> } = {};

/** A part of the page that couldn't be fetched. The next try may have it. */
export class MissingFileError extends Error {}
