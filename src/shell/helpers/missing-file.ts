/** The site has a file of this page no more. Whoever needs the file waits for the answer: whether the user has read why.
 *  `askedAt` is by the page's own clock. */
export const missingFile: { explain?: (askedAt: number) => Promise<boolean> } = {};

/** A part of the page that couldn't be fetched. The next try may have it. */
export class MissingFileError extends Error {
  constructor(
    message: string,
    /** The user has read why, and trying again doesn't help. */
    readonly isExplained = false,
  ) {
    super(message);
  }
}
