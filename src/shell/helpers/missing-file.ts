/** The part that looks for new versions of the application sets `explain` here. A file may be missing because there is
 *  a new version. If the user is waiting for the file, `explain` tells them so. It resolves with whether the user knows
 *  this reason. `askedAt` is the value of `performance.now()` when the file was requested. */
export const missingFile: { explain?: (askedAt: number) => Promise<boolean> } = {};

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
