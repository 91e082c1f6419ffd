import { toRaw } from 'vue';

const isRecord = (value: unknown): value is object =>
  typeof value === 'object' && value !== null && [Object.prototype, null].includes(Object.getPrototypeOf(value));

/** Returns a deep copy without reactive proxies, which workers and databases don't accept. */
export function plainCopy<Value>(value: Value): Value {
  const raw: unknown = toRaw(value);
  if (Array.isArray(raw)) return raw.map(plainCopy) as Value;
  if (raw instanceof Date) return new Date(raw) as Value;
  if (isRecord(raw))
    return Object.fromEntries(Object.entries(raw).map(([key, item]) => [key, plainCopy(item)])) as Value;
  return raw as Value;
}
