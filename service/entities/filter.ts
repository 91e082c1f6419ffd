import { createContext, Script } from 'node:vm';
import { SOFT_HYPHEN } from '../demo/texts';
import { type Fields, valuesAt } from './fields';

const ISO_DATE = /^\d{4}-\d\d-\d\dT/;

/** Turns ISO dates into numbers, so that dates with and without milliseconds can be compared. */
const comparable = (value: unknown): unknown =>
  typeof value === 'string' && ISO_DATE.test(value) ? Date.parse(value) : value;

/** Returns a value in comparable form. An id may come as {"$objectId": "…"}. */
const plain = (value: unknown): unknown => {
  if (typeof value === 'object' && value !== null && '$objectId' in value) return value.$objectId;
  return comparable(value ?? null);
};

const isEqual = (value: unknown, expected: unknown) => plain(value) === plain(expected);

function isOrdered(value: unknown, limit: unknown, test: (a: number | string, b: number | string) => boolean): boolean {
  const [a, b] = [comparable(value), comparable(limit)];
  if (typeof a === 'number' && typeof b === 'number') return test(a, b);
  return typeof a === 'string' && typeof b === 'string' && test(a, b);
}

const search = new Script('new RegExp(pattern, flags).test(value)');
const room = createContext({});
const PATIENCE = 500;

/** Tests a regular expression with a time-out, because a pattern such as "(a+)+$" could block the service for years. */
function isMatch(value: unknown, pattern: unknown, flags: unknown): boolean {
  if (typeof value !== 'string') return false;
  try {
    Object.assign(room, {
      value: value.replaceAll(SOFT_HYPHEN, ''),
      pattern: String(pattern),
      flags: String(flags ?? ''),
    });
    return search.runInContext(room, { timeout: PATIENCE });
  } catch {
    // A half-typed pattern isn't valid, and a slow one was stopped by the time-out. Both match nothing.
    return false;
  }
}

type Operator = (values: unknown[], expected: unknown, condition: Fields) => boolean;

const operators: Record<string, Operator> = {
  $in: (values, expected) =>
    Array.isArray(expected) && values.some((value) => expected.some((entry) => isEqual(value, entry))),
  $ne: (values, expected) => !values.some((value) => isEqual(value, expected)),
  $gt: (values, limit) => values.some((value) => isOrdered(value, limit, (a, b) => a > b)),
  $gte: (values, limit) => values.some((value) => isOrdered(value, limit, (a, b) => a >= b)),
  $lt: (values, limit) => values.some((value) => isOrdered(value, limit, (a, b) => a < b)),
  $lte: (values, limit) => values.some((value) => isOrdered(value, limit, (a, b) => a <= b)),
  $regex: (values, pattern, { $options }) => values.some((value) => isMatch(value, pattern, $options)),
  $options: () => true,
  $objectId: (values, id) => values.some((value) => value === id),
};

const isCondition = (expected: unknown): expected is Fields =>
  typeof expected === 'object' &&
  expected !== null &&
  Object.keys(expected).some((name) => Object.hasOwn(operators, name));

/** Returns whether a record matches a filter such as {"isActive": true, "symptoms.name": {"$regex": "^head",
 *  "$options": "i"}}. */
export function isMatching(record: Fields, filter: Fields): boolean {
  return Object.entries(filter).every(([name, expected]) => {
    if (name === '$or') return (expected as Fields[]).some((part) => isMatching(record, part));
    if (name === '$and') return (expected as Fields[]).every((part) => isMatching(record, part));
    const values = valuesAt(record, name);
    if (!isCondition(expected)) return values.some((value) => isEqual(value, expected));
    return Object.entries(expected).every(([operator, operand]) => operators[operator]?.(values, operand, expected));
  });
}
