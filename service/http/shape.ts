import { Refusal } from './refusal';

/** Checks a value in a request and returns what is wrong with it, or `undefined`. `place` is the name of the value
 *  in the returned text. */
export type Shape = (value: unknown, place: string) => string | undefined;

export type Shapes = Record<string, Shape>;

/** Returns a check for a value. `words` say what the value must be. */
export const shape =
  (isRight: (value: unknown) => boolean, words: string): Shape =>
  (value, place) =>
    isRight(value) ? undefined : `${place} must be ${words}.`;

export const flag = shape((value) => typeof value === 'boolean', 'true or false');
export const text = shape((value) => typeof value === 'string', 'a text');
export const filledText = shape(
  (value) => typeof value === 'string' && value.trim() !== '',
  'a text that says something',
);
export const date = shape(
  (value) => typeof value === 'string' && /^\d{4}-\d\d-\d\dT/.test(value) && !Number.isNaN(Date.parse(value)),
  'a date and time',
);
export const whole = (least: number, most: number): Shape =>
  shape(
    (value) => Number.isInteger(value) && Number(value) >= least && Number(value) <= most,
    `a whole number from ${least} to ${most}`,
  );

/** Refuses a field that only the service may set. */
export const kept: Shape = (_value, place) => `${place} can't be set.`;

export const anything: Shape = () => undefined;

/** Returns fields that accept any value. `names` is a list of their names, separated by blanks. */
export const named = (names: string): Shapes => Object.fromEntries(names.split(' ').map((name) => [name, anything]));

export const listOf =
  (entry: Shape): Shape =>
  (value, place) =>
    Array.isArray(value)
      ? value.map((part, index) => entry(part, `${place}[${index}]`)).find(Boolean)
      : `${place} must be a list.`;

/** Returns a check for a record that has only these fields, and all the `needed` ones. */
export const record =
  (fields: Shapes, needed: string[] = []): Shape =>
  (value, place) => {
    if (typeof value !== 'object' || value === null || Array.isArray(value)) return `${place} must be a record.`;
    const missing = needed.find((name) => !(name in value));
    if (missing) return `${place} lacks the field "${missing}".`;
    for (const [name, part] of Object.entries(value)) {
      // The service's own records may have undefined fields. They disappear in the JSON of the reply.
      if (part === undefined) continue;
      if (!Object.hasOwn(fields, name)) return `${place} has no field "${name}".`;
      const problem = fields[name]!(part, `${place}.${name}`);
      if (problem) return problem;
    }
  };

/** Returns a check for a value inside a record. The check accepts `null`, an object that has only these fields, and a
 *  list of such values. */
export const parts =
  (fields: Shapes): Shape =>
  (value, place) =>
    value === null ? undefined : (Array.isArray(value) ? listOf(parts(fields)) : record(fields))(value, place);

/** Ends the request with 400 and the reason if a value isn't as expected. */
export function demand(expected: Shape, value: unknown, place: string): void {
  const problem = expected(value, place);
  if (problem) throw new Refusal(400, problem);
}
