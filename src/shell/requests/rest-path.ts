import type { OperationName } from './operations';

/** What would end the path or begin another part of it. The server reads all else as it stands. */
const BREAKS_PATH = /[%?#/\\\p{Cc}]/gu;

/** Fills the places of a pattern such as "/one{0}{1}" with one path segment for each value, and drops the others. */
export function fillPath(pattern: string, values: unknown[]): string {
  const left = [...values];
  return pattern.replace(/\{\d\}/g, () => segment(left.shift()));
}

/** One that takes its values as parts of the path. */
export const operationPath = <Name extends OperationName>(operation: Name, ...values: unknown[]) =>
  (operation + values.map(segment).join('')) as `${Name}/${string}`;

/** A record or list travels as its JSON text. */
export function segment(value: unknown): string {
  if (value === undefined || value === null) return '';
  const text = typeof value === 'object' ? JSON.stringify(value) : String(value);
  return `/${noStep(text).replace(BREAKS_PATH, encodeURIComponent)}`;
}

/** Browsers take these two for steps in the path, also encoded: the request would go to another address. */
export function noStep(text: string): string {
  if (text === '.' || text === '..') throw new Error('A value can not be a step in a path');
  return text;
}
