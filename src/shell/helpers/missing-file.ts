/** Hook that is called when a file of the application is no longer on the site. Tells the user the reason, and resolves
 *  with whether the user has read it. `askedAt`: time at which the file was requested, as given by
 *  `performance.now()`. */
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
