import { parseDate } from '../../localization';
import type { AnswerCondition } from './form-condition';
import { readNumber } from './read-number';

type Compare = (value: unknown, operand: unknown) => boolean;

const isSame: Compare = (value, operand) => String(value) === String(operand);

/** Returns a positive number if `value` is greater than `operand`, and NaN if they can't be compared. */
function order(value: unknown, operand: unknown): number {
  const [first, second] = [value, operand].map((side) => readNumber(String(side)));
  if (first !== undefined && second !== undefined) return first - second;
  if (typeof value !== 'string' || typeof operand !== 'string') return Number.NaN;
  return value < operand ? -1 : Number(value > operand);
}

const comparisons = new Map<string, Compare>([
  ['eq', isSame],
  ['ne', (value, operand) => !isSame(value, operand)],
  ['gt', (value, operand) => order(value, operand) > 0],
  ['gte', (value, operand) => order(value, operand) >= 0],
  ['lt', (value, operand) => order(value, operand) < 0],
  ['lte', (value, operand) => order(value, operand) <= 0],
]);

const DAY = /^\d{4}-\d\d-\d\d$/;

function readTime(text: string): number | undefined {
  // Reads a date without a time as the patient's local midnight, because it would otherwise mean midnight in UTC.
  const time = parseDate(text, DAY.test(text))?.getTime();
  return Number.isNaN(time) ? undefined : time;
}

const conversions = new Map<string, (text: string) => string | number | undefined>([
  ['number', (text) => readNumber(text)],
  ['date', readTime],
  ['lowercase', (text) => text.toLowerCase()],
]);

/** Converts a value for a comparison. Returns undefined if the value can't be converted. */
function convertValue(value: unknown, conversion: string): string | number | undefined {
  if (value === undefined || value === null) return undefined;
  return conversions.get(conversion)?.(value instanceof Date ? value.toISOString() : String(value));
}

/** Returns whether a value satisfies all comparisons of a condition. Returns false if the value is missing or a
 *  comparison is unknown. */
export function matchValue({ id, convert, ...expected }: AnswerCondition, value: unknown): boolean {
  const converted = (side: unknown) => (convert === undefined ? side : convertValue(side, convert));
  const own = converted(value);
  if (own === undefined || own === null) return false;
  return Object.entries(expected).every(([name, side]) => {
    const operand = converted(side);
    return operand !== undefined && (comparisons.get(name)?.(own, operand) ?? false);
  });
}
