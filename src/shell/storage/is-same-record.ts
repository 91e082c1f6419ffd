/** Lists with at least this many elements count as changed, because comparing them would take too long. */
const LONG = 500;

/** Returns whether a record that was read again is unchanged. Long lists always count as changed. */
export function isSameRecord(one: unknown, other: unknown): boolean {
  if (one === other) return true;
  if (!isObject(one) || !isObject(other) || Array.isArray(one) !== Array.isArray(other)) return false;
  const keys = Object.keys(one);
  return (
    keys.length === Object.keys(other).length &&
    !(Array.isArray(one) && one.length >= LONG) &&
    keys.every((key) => key in other && isSameRecord(one[key], other[key]))
  );
}

const isObject = (value: unknown): value is Record<string, unknown> => typeof value === 'object' && value !== null;
