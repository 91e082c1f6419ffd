/** Returns whether an error that Vue reports comes from an event handler. Vue's `source` is a description during
 *  development, and a link with an error code in a production build. */
export const isPress = (source: string): boolean => /event handler|#runtime-[56]$/.test(source);
