const two = (value: number): string => String(value).padStart(2, '0');

/** "mm:ss", from the first hour on "HH:mm:ss". */
export function elapsedText(milliseconds: number): string {
  const seconds = Math.max(0, Math.floor(milliseconds / 1000));
  const [hours, minutes] = [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60];
  const rest = `${two(minutes)}:${two(seconds % 60)}`;
  return hours ? `${two(hours)}:${rest}` : rest;
}
