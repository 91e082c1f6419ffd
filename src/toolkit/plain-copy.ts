import { toRaw } from 'vue';

const isRecord = (value: unknown): value is object =>
  typeof value === 'object' && value !== null && [Object.prototype, null].includes(Object.getPrototypeOf(value));

/** A deep copy of a record without the proxies that view models put around it. Changes of the one don't reach the other,
 *  and workers and databases take it. Files and other objects with a class of their own stay the same. */
export function plainCopy<Value>(value: Value): Value {
  const raw: unknown = toRaw(value);
  if (Array.isArray(raw)) return raw.map(plainCopy) as Value;
  if (raw instanceof Date) return new Date(raw) as Value;
  if (isRecord(raw))
    return Object.fromEntries(Object.entries(raw).map(([key, item]) => [key, plainCopy(item)])) as Value;
  return raw as Value;
}
