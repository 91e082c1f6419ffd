import type { OperationName } from './operations';

/** Characters that have to be encoded in a path segment. The server expects all others unencoded. */
const BREAKS_PATH = /[%?#/\\\p{Cc}]/gu;

/** Replaces each placeholder in `pattern` with the next value as a path segment. For example, "/one{0}{1}" with the
 *  single value 5 becomes "/one/5". */
export function fillPath(pattern: string, values: unknown[]): string {
  const left = [...values];
  return pattern.replace(/\{\d\}/g, () => segment(left.shift()));
}

/** Returns the path of an operation that takes its values as path segments. */
export const operationPath = <Name extends OperationName>(operation: Name, ...values: unknown[]) =>
  (operation + values.map(segment).join('')) as `${Name}/${string}`;

/** Returns a value as a path segment. Objects and lists are sent as JSON. */
export function segment(value: unknown): string {
  if (value === undefined || value === null) return '';
  const text = typeof value === 'object' ? JSON.stringify(value) : String(value);
  return `/${noStep(text).replace(BREAKS_PATH, encodeURIComponent)}`;
}

/** Returns the text, but throws for "." and "..". Browsers take these for steps in the path, even if they are encoded,
 *  so the request would go to another address. */
export function noStep(text: string): string {
  if (text === '.' || text === '..') throw new Error('A value can not be a step in a path');
  return text;
}
