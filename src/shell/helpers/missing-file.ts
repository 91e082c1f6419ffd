/** If a file can't be loaded, the reason may be that there is a new version of the application, which no longer has
 *  this file. `explain` checks this. If it is the reason and the user is waiting for the file, `explain` tells the user
 *  about the new version. It resolves with true if the user has been told. */
export const missingFile: { explain?: (askedAt: number) => Promise<boolean> } = {
  // The code that looks for new versions sets `explain`. Its parameter `askedAt` is the value of `performance.now()`
  // when the file was requested.
};

/** Error for a part of the application that couldn't be loaded. Another attempt may succeed, unless `isExplained` is
 *  true. */
export class MissingFileError extends Error {
  constructor(
    message: string,
    /** true: the user has read the reason, and another attempt won't help */
    readonly isExplained = false,
  ) {
    super(message);
  }
}
