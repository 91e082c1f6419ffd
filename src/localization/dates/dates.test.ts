/*
 * Checks the pattern formatter, the named formats of the screens and the day helpers. `install`
 * must run before anything is formatted, because the language comes from the shared `texts` and
 * the date style from the shared `config`. Most cases format one fixed local time, so the results
 * don't depend on the machine's zone.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { config, shippedConfiguration } from '../../config';
import { installTexts } from '../install-texts';
import { homeTable } from '../texts/tables';
import { formatDate } from './format-date';
import { scheduledDatesHelper as dates } from './scheduled-dates';

/**
 * Copies the shipped configuration instead of changing it, so a style set by one case doesn't
 * reach the next.
 */
function install(language: string, dateFormatStyle = 'uk') {
  const featuresConfig = { ...shippedConfiguration.featuresConfig, dateFormatStyle };
  Object.assign(config, shippedConfiguration, { featuresConfig });
  installTexts(homeTable(language));
}

/**
 * Months count from 0, so this is 5 March. Day, month, minute and second have one digit each,
 * which shows whether a token pads with a zero.
 */
const afternoon = new Date(2024, 2, 5, 14, 7, 9);

// Polish has "marca" after a day but "marzec" alone, so the pattern decides the form. Separators
// around the month follow the language: the comma of "d MMMM, yyyy" becomes "de" in Spanish.
// Quoted words stay as they are.
test.each([
  ['en', 'd dd ddd dddd', '5 05 Tue Tuesday'],
  ['en', 'M MM MMM MMMM yy yyyy', '3 03 Mar March 24 2024'],
  ['en', 'h:mm tt, hh, H:mm:ss', '2:07 PM, 02, 14:07:09'],
  ['en', 'MMM DD, YYYY', 'Mar 05, 2024'],
  ['en', `d 'd' "at 'h'" yyyy-MM-ddTHH:mm`, `5 d at 'h' 2024-03-05T14:07`],
  ['bg', 'ddd, d MMM yyyy', 'вт, 5 март 2024'],
  ['pl', 'd MMMM', '5 marca'],
  ['pl', 'MMMM yyyy', 'marzec 2024'],
  ['en', 'd MMMM, yyyy', '5 March, 2024'],
  ['bg', 'd MMMM, yyyy', '5 март 2024'],
  ['de', 'ddd, d MMMM, HH:mm', 'Di, 5. März, 14:07'],
  ['de', 'DD MMM, YYYY', '05. Mär 2024'],
  ['es', 'd MMMM, yyyy', '5 de marzo de 2024'],
  ['pl', 'd MMMM, yyyy', '5 marca 2024'],
])('%s: %s', (language, pattern, expected) => {
  install(language);
  expect(formatDate(afternoon, pattern)).toBe(expected);
});

test('midnight and noon are 12 on a clock of 12 hours', () => {
  install('en');
  expect([0, 12].map((hour) => formatDate(new Date(2024, 0, 1, hour), 'h tt'))).toEqual(['12 AM', '12 PM']);
});

test('what is no date has no words', () => {
  // Without the check for an invalid date, the first pattern would throw a RangeError in
  // `formatToParts` and the second would contain "NaN".
  expect(['d MMMM yyyy', 'dd/MM/yy'].map((pattern) => formatDate(new Date('gestern'), pattern))).toEqual(['', '']);
});

describe('formats of the screens', () => {
  test.each([
    ['en', 'us', 'FORMAT5', 'Mar 5, 2024 2:07 PM'],
    ['en', 'uk', 'FORMAT5', '5 Mar 2024 14:07'],
    ['en', 'us', 'FORMAT7_DATELIB', 'Mar 05, 2024'],
    ['en', 'uk', 'FORMAT10', 'Tue, 5 Mar 2024 at 14:07'],
    ['de', 'uk', 'FORMAT10', 'Di, 5. Mär 2024 um 14:07'],
    ['de', 'us', 'FORMAT13', '14:07'],
    ['es', 'uk', 'FORMAT10', 'mar, 5 de marzo de 2024 a las 14:07'],
  ] as const)('%s, %s: %s', (language, style, name, expected) => {
    install(language, style);
    expect(formatDate(afternoon, dates[name])).toBe(expected);
  });
});

describe('days', () => {
  beforeEach(() => {
    vi.useFakeTimers({ now: afternoon });
    install('en');
  });
  afterEach(() => vi.useRealTimers());

  test('are those of the calendar, at midnight', () => {
    // 5 March plus 27 days is 1 April. Where summer time starts in between, adding 27 times 24
    // hours would miss midnight.
    const days = [dates.getYesterday(), dates.getToday(), dates.getTomorrow(), dates.getDateWithOffset(27)];
    expect(days.map((day) => formatDate(day, 'd MMM HH:mm'))).toEqual([
      '4 Mar 00:00',
      '5 Mar 00:00',
      '6 Mar 00:00',
      '1 Apr 00:00',
    ]);
  });

  // Two minutes apart can be two days, and two missing dates are not the same day.
  test.each([
    [new Date(2024, 2, 5, 23, 59), new Date(2024, 2, 6, 0, 1), false],
    [new Date(2024, 2, 5, 0, 1).toISOString(), afternoon, true],
    [undefined, afternoon, false],
    [undefined, undefined, false],
  ])('%s and %s are one day: %s', (a, b, expected) => {
    expect(dates.areDatesInSameDay(a, b)).toBe(expected);
  });

  test('today is called so', () => {
    expect(dates.formatLongDate(new Date(2024, 2, 5))).toBe('Today');
    expect(dates.formatLongDate(dates.getYesterday())).toBe('04 Mar 2024');
    expect(dates.formatLongDate(null)).toBe('');
  });
});
