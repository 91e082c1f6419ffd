export type Value = null | boolean | number | string | { [key: string]: Value };

export const stepsOf = (path: string): string[] => path.split('/').filter(Boolean).map(decodeURIComponent);

/** Returns whether one path lies within the other. */
export const areRelated = (one: string[], other: string[]): boolean =>
  one.slice(0, other.length).every((step, index) => step === other[index]);

/** Values of the database as a tree. `null` and empty records aren't stored: their path disappears. */
export class ValueTree {
  #root: Value = null;

  get(steps: string[]): Value {
    return steps.reduce<Value>((value, step) => childOf(value, step), this.#root);
  }

  set(steps: string[], value: unknown): void {
    this.#root = withValue(this.#root, steps, tidy(value));
  }
}

const isRecord = (value: unknown): value is Record<string, Value> => typeof value === 'object' && value !== null;

const childOf = (value: Value, step: string): Value =>
  isRecord(value) && Object.hasOwn(value, step) ? value[step]! : null;

const orNothing = (entries: [string, Value][]): Value => (entries.length ? Object.fromEntries(entries) : null);

const tidy = (value: unknown): Value => {
  if (!isRecord(value)) return (value ?? null) as Value;
  return orNothing(
    Object.entries(value)
      .map(([key, child]): [string, Value] => [key, tidy(child)])
      .filter(([, child]) => child !== null),
  );
};

function withValue(old: Value, [step, ...further]: string[], value: Value): Value {
  if (step === undefined) return value;
  const child = withValue(childOf(old, step), further, value);
  const others = Object.entries(isRecord(old) ? old : {}).filter(([key]) => key !== step);
  return orNothing(child === null ? others : [...others, [step, child]]);
}

/** Returns the value with real arrays. The database stores an array as an object with the keys 0, 1, 2 …, and this
 *  function turns such objects back into arrays. */
export function withLists(value: Value): unknown {
  if (!isRecord(value)) return value;
  const entries = Object.entries(value).map(([key, child]): [string, unknown] => [key, withLists(child)]);
  const isList = entries.every(([key], index) => key === String(index));
  return isList ? entries.map(([, child]) => child) : Object.fromEntries(entries);
}
