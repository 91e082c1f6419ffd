/** Returns whether a Vue error comes from an event handler. In production, `source` is a link with an error code. */
export const isPress = (source: string): boolean => /event handler|#runtime-[56]$/.test(source);
