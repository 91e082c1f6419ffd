const two = (value: number): string => String(value).padStart(2, '0');

/** Formats a duration as "mm:ss", or as "HH:mm:ss" from one hour on. */
export function elapsedText(milliseconds: number): string {
  const seconds = Math.max(0, Math.floor(milliseconds / 1000));
  const [hours, minutes] = [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60];
  const rest = `${two(minutes)}:${two(seconds % 60)}`;
  return hours ? `${two(hours)}:${rest}` : rest;
}
