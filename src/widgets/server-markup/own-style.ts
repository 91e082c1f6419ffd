import { isForeign } from '../binders/clean-markup';

/** Matches addresses in styles, also those that CSS functions take as a quoted text without `url()`. */
const ADDRESSES = /(?:url\(\s*["']?|["'])([^"')]*)/gi;

/** A backslash counts as well, because it can disguise an address. */
const mayAskForeignHost = (text: string): boolean =>
  text.includes('\\') || [...text.matchAll(ADDRESSES)].some(([, address]) => isForeign(address!));

/** Removes parts of a bound style that load something from a foreign host: the request would tell the author of the
 *  value who reads it, and when. */
export function ownStyle(value: unknown): unknown {
  if (typeof value === 'string') return mayAskForeignHost(value) ? undefined : value;
  if (Array.isArray(value)) return value.map(ownStyle);
  if (typeof value !== 'object' || value === null) return value;
  return Object.fromEntries(Object.entries(value).map(([name, part]) => [name, ownStyle(part)]));
}
