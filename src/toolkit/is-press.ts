/** Whether an error that Vue hands on comes from what a press runs. It names that in one way while developing and in another
 *  in the finished page. */
export const isPress = (source: string): boolean => /event handler|#runtime-[56]$/.test(source);
