import { isForeign } from '../binders/clean-markup';

/** Matches addresses in styles, also those that CSS functions take as a quoted text without `url()`. */
const ADDRESSES = /(?:url\(\s*["']?|["'])([^"')]*)/gi;

/** Returns whether a style could load something from a foreign host. This is assumed for any style with a backslash,
 *  because a backslash can disguise an address. */
const mayAskForeignHost = (text: string): boolean =>
  text.includes('\\') || [...text.matchAll(ADDRESSES)].some(([, address]) => isForeign(address!));

/** Removes the parts of a bound style that load something from a foreign host. The request would tell the author of the
 *  style who reads the page, and when. */
export function ownStyle(value: unknown): unknown {
  if (typeof value === 'string') return mayAskForeignHost(value) ? undefined : value;
  if (Array.isArray(value)) return value.map(ownStyle);
  if (typeof value !== 'object' || value === null) return value;
  return Object.fromEntries(Object.entries(value).map(([name, part]) => [name, ownStyle(part)]));
}
