/** Hook that tells the user why a file of the application is no longer on the site. Resolves with whether the user has
 *  read the reason. `askedAt`: time at which the file was requested, by the page's own clock. */
export const missingFile: { explain?: (askedAt: number) => Promise<boolean> } = {};

/** Error for a part of the application that couldn't be loaded. Another attempt may succeed. */
export class MissingFileError extends Error {
  constructor(
    message: string,
    /** true: the user has read the reason, and another attempt won't help */
    readonly isExplained = false,
  ) {
    super(message);
  }
}
