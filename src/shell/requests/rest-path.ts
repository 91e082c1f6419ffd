/** What would end the path or begin another part of it. The server reads all else as it stands. */
const BREAKS_PATH = /[%?#/\\\p{Cc}]/gu;

/** Fills the places of a pattern such as "/one{0}{1}" with one path segment for each value, and drops the others. */
export function fillPath(pattern: string, values: unknown[]): string {
  const left = [...values];
  return pattern.replace(/\{\d\}/g, () => segment(left.shift()));
}

/** A record or list travels as its JSON text. */
export function segment(value: unknown): string {
  if (value === undefined || value === null) return '';
  const text = typeof value === 'object' ? JSON.stringify(value) : String(value);
  return `/${text.replace(BREAKS_PATH, encodeURIComponent)}`;
}
