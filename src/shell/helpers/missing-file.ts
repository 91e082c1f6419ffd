/** Resolves with true if the user was told why a file is missing. `askedAt`: `performance.now()` at the request */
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
