/*
 * Checks the texts for schedules: recurrences with and without a prefix, single dates in one row
 * and in several lines, and the word order of other languages. The test that installs other
 * languages comes last, because the ones before it expect English.
 */
import { expect, test } from 'vitest';
import { installTexts, texts } from '../../localization';
import { homeTable } from '../../localization/texts/tables';
import type { TreatmentRecurrence } from '../model/treatment';
import { datesInLines, formatRecurrence, getScheduledDatesText } from './schedule-text';

const day = (date: number, hour = 9, minutes = 0) => new Date(2024, 0, date, hour, minutes).toISOString();
/**
 * The cast hides that the range and the end are missing, which `formatRecurrence` doesn't read.
 */
const every = (facts: Partial<TreatmentRecurrence>) =>
  ({ patternType: 1, dailyType: 1, days: 1, weeks: 1, weeklyDays: [], ...facts }) as TreatmentRecurrence;

test.each<[string, Partial<TreatmentRecurrence>, string[], string?]>([
  ['Every week on Monday, Wednesday at 09:00, 21:00', { patternType: 2, weeklyDays: [1, 3] }, [day(1), day(1, 21)]],
  ['Repeat every week on Monday at 09:00', { patternType: 2, weeklyDays: [1] }, [day(1)], 'Repeat'],
  ['Every 2 weeks on Not available at 09:00', { patternType: 2, weeks: 2 }, [day(1)]],
  ['Every 3 days at 08:30', { days: 3 }, [day(1, 8, 30)]],
  ['Repeat every weekday at 09:00', { dailyType: 2 }, [day(1)], 'Repeat'],
])('%s', (text, facts, times, prefix) => {
  expect(formatRecurrence(every(facts), times, prefix)).toBe(text);
});

// The row counts the dates after the first, the lines those after the second: three dates give
// "+2" and "+1".
test.each([
  [[], 'No dates', 'Not available'],
  [[day(1)], '1 Jan 2024 09:00', '1 Jan 2024 09:00'],
  [[day(1), day(2)], '1 Jan 2024 09:00\u00a0\u00a0+1 more date', '1 Jan 2024 09:00\n2 Jan 2024 09:00'],
  [
    [day(1), day(2), day(3)],
    '1 Jan 2024 09:00\u00a0\u00a0+2 more dates',
    '1 Jan 2024 09:00\n2 Jan 2024 09:00\n+1 more date',
  ],
])('single dates: %j', (scheduledTimes, inRow, inLines) => {
  expect(getScheduledDatesText({ recurrence: { weeklyDays: [] }, scheduledTimes })).toBe(inRow);
  expect(datesInLines(scheduledTimes)).toBe(inLines);
});

test.each([
  ['de', 'Wiederholung alle 2 Wochen am Sonntag um 09:00'],
  ['bg', 'Повтаряне на всеки 2 седмици, неделя в 09:00'],
])('in the words of %s', (language, text) => {
  installTexts(homeTable(language));
  // `texts.repeat` is read here and not in the table, because the table is built before the
  // language is installed. Bulgarian gets a comma where German has "am".
  expect(formatRecurrence(every({ patternType: 2, weeks: 2, weeklyDays: [0] }), [day(7)], texts.repeat)).toBe(text);
});
