/*
 * Checks which forms of a date are understood and how a missing value differs from a wrong one:
 * `parseDate` gives null for the first and an invalid date for the second, while `readDate` gives
 * null for both.
 */
import { expect, test } from 'vitest';
import { parseDate, readDate } from './parse-date';

/**
 * Built from local fields, so the expected moment fits whatever zone the machine has.
 */
const local = new Date(2024, 0, 5, 10, 20).toISOString();

// A text without a zone is read as UTC unless the flag asks for local time. The fraction ".5" is
// 500 ms in the ISO form, but 5 ms in the short one.
test.each<[string, string | Date | null | undefined, boolean, string | null]>([
  ['nothing', undefined, false, null],
  ['an empty text', '', false, null],
  ['a date', new Date('2024-01-05T10:20:00Z'), false, '2024-01-05T10:20:00.000Z'],
  ['a zone', '2024-01-05T10:20:00.5+02:00', false, '2024-01-05T08:20:00.500Z'],
  ['a JSON text', '"2024-01-05T10:20:00Z"', false, '2024-01-05T10:20:00.000Z'],
  ['the long form of a browser', 'Fri Jan 05 2024 10:20:00 GMT+0200 (CEST)', false, '2024-01-05T08:20:00.000Z'],
  ['no zone', '2024-01-05 10:20', false, '2024-01-05T10:20:00.000Z'],
  ['a day', '2024-01-05', false, '2024-01-05T00:00:00.000Z'],
  ['a short group', '2024-1-5 10:20:30.5', false, '2024-01-05T10:20:30.005Z'],
  ['a date input', '2024-01-05T10:20', true, local],
  ['local time in spite of its zone', '2024-01-05T10:20Z', true, local],
])('%s', (_form, value, isLocal, expected) => {
  expect(parseDate(value, isLocal)?.toISOString() ?? null).toBe(expected);
});

test('a copied date is a date of its own', () => {
  const date = new Date();
  expect(parseDate(date)).not.toBe(date);
});

test.each(['soon', 5 as unknown as string])('%j is no date: it gives an invalid one', (value) => {
  // A null result would fail here, since undefined isn't NaN.
  expect(parseDate(value)?.getTime()).toBeNaN();
});

test('what is no date counts as none where anything may stand', () => {
  expect([readDate('soon'), readDate(''), readDate(undefined)]).toEqual([null, null, null]);
  expect(readDate('2024-03-05T12:00:00.000Z')).toEqual(new Date(Date.UTC(2024, 2, 5, 12)));
});
