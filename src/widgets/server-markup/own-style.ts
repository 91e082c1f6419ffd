import { isForeign } from '../binders/clean-markup';

/** Some functions of styles take an address as a plain text. */
const ADDRESSES = /(?:url\(\s*["']?|["'])([^"')]*)/gi;

/** An escape can spell any of it in another way. */
const mayAskForeignHost = (text: string): boolean =>
  text.includes('\\') || [...text.matchAll(ADDRESSES)].some(([, address]) => isForeign(address!));

/** A style that is bound to a value, without what loads a picture from elsewhere: whoever wrote the value would learn who
 *  reads it, and when. */
export function ownStyle(value: unknown): unknown {
  if (typeof value === 'string') return mayAskForeignHost(value) ? undefined : value;
  if (Array.isArray(value)) return value.map(ownStyle);
  if (typeof value !== 'object' || value === null) return value;
  return Object.fromEntries(Object.entries(value).map(([name, part]) => [name, ownStyle(part)]));
}
