/** To compare longer lists takes as long as to use what has come. */
const LONG = 500;

/** Whether what was read again is what is there already. */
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
