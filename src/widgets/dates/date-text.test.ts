/*
 * Checks how dates are written for people, and how the text of a browser's input becomes a date
 * and back. The clock stands at 5 March 2024, 14:05, which settles what "Today" and "Yesterday"
 * mean and which century a year of two digits gets.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { config, shippedConfiguration } from '../../config';
import { installTexts } from '../../localization';
import { homeTable } from '../../localization/texts/tables';
import { type DatePickerType, fieldText, friendlyText, fromInput, toInput } from './date-text';

/**
 * Changes the shared `config`, and nothing resets it after a test. A test that depends on a date
 * style must therefore install it itself.
 */
function install(dateFormatStyle: string) {
  const featuresConfig = { ...shippedConfiguration.featuresConfig, dateFormatStyle };
  Object.assign(config, shippedConfiguration, { featuresConfig });
  installTexts(homeTable('en'));
}

beforeEach(() => vi.useFakeTimers({ now: new Date(2024, 2, 5, 14, 5) }));
afterEach(() => vi.useRealTimers());

/**
 * The hour shows that only the calendar day counts: `at(4, 0)` is 38 hours before the faked time
 * and still "Yesterday".
 */
const at = (day: number, hour = 14) => new Date(2024, 2, day, hour, 5);

test.each<[string, Date | null, DatePickerType, string, string]>([
  ['uk', null, 'date', '', 'Not set'],
  ['uk', null, 'time', '', 'Not set'],
  ['uk', at(5, 23), 'date', 'FORMAT7', 'Today'],
  ['uk', at(4, 0), 'date', '', 'Yesterday'],
  ['uk', at(6), 'date', '', '06/03/2024'],
  ['us', at(6), 'date', '', '03/06/2024'],
  ['uk', at(6), 'date', 'FORMAT7', '06 Mar 2024'],
  ['uk', at(6), 'date', 'd.M.yy', '6.3.24'],
  ['uk', at(5), 'datetime-local', 'FORMAT5', 'Today 14:05'],
  ['us', at(4), 'datetime-local', '', 'Yesterday 2:05 PM'],
  ['uk', at(6), 'datetime-local', 'FORMAT5', '6 Mar 2024 14:05'],
  ['uk', at(5), 'time', '', '14:05'],
  ['us', at(5), 'time', '', '2:05 PM'],
])('%s: %s as %s "%s" reads "%s"', (style, date, type, format, expected) => {
  install(style);
  expect(friendlyText(date, type, format)).toBe(expected);
});

test('the desktop edition names no day', () => {
  install('uk');
  expect(fieldText(at(5), 'date', '')).toBe('05/03/2024');
});

// The furthest year is 2024 + 50 = 2074, so "0026" becomes 2026, but "0084" becomes 1984, because
// 2084 is too far ahead.
test.each<[DatePickerType, string, Date | null, Date | null]>([
  ['date', '2024-02-29', at(1), new Date('2024-02-29T10:00Z')],
  ['date', '', at(1), null],
  ['date', '0026-03-04', null, new Date('2026-03-04T10:00Z')],
  ['date', '0084-03-04', null, new Date('1984-03-04T10:00Z')],
  ['datetime-local', '2024-02-29T08:30', null, new Date(2024, 1, 29, 8, 30)],
  ['time', '08:30', at(1), new Date(2024, 2, 1, 8, 30)],
  ['time', '', at(1), new Date(2024, 2, 1)],
  ['time', '08:30', null, new Date(2024, 2, 5, 8, 30)],
])('a "%s" input with "%s" after %s', (type, text, before, expected) => {
  expect(fromInput(text, type, before)).toEqual(expected);
  // An empty text and a year of two digits don't come back as typed: "0026-03-04" would return as
  // "2026-03-04".
  if (expected && text && !text.startsWith('00')) expect(toInput(expected, type)).toBe(text);
});
