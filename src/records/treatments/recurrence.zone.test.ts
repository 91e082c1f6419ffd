import { expect, test } from 'vitest';
import { calendar } from '../../localization';
import type { TreatmentRecurrence } from '../model/treatment';
import { findAnswers } from './open-doses';
import { dueTimes, firstDose } from './recurrence';

// Summer time in Sofia begins on 31 March 2024 and ends on 27 October 2024.
const HOME = 'Europe/Sofia';
process.env.TZ = HOME;
// The imports ran before `TZ` was set. `sameHour` empties its cache of offsets only when
// `calendar.zone` changes, so the calendar is updated before any dose is calculated.
calendar.update();

/**
 * A text without a zone is read as local time, so "2024-01-09T08:00" is stored as 06:00 UTC in
 * winter.
 */
const stored = (local: string) => new Date(local).toISOString();
const two = (value: number) => String(value).padStart(2, '0');
/** Returns a date on the patient's clock as text, such as "03-31 08:30". */
const shown = (date: Date) =>
  `${two(date.getMonth() + 1)}-${two(date.getDate())} ${two(date.getHours())}:${two(date.getMinutes())}`;

const daily: TreatmentRecurrence = {
  patternType: 1,
  dailyType: 1,
  days: 1,
  weeks: 1,
  rangeType: 1,
  endAfter: 10,
  endBy: '',
  weeklyDays: [],
};
/**
 * With `rangeType` 2, `occurrences` stops at `endBy` and ignores the `endAfter` of 10 that remains
 * from `daily`.
 */
const until = (local: string) => ({ rangeType: 2, endBy: stored(local) }) as const;

interface Schedule {
  now: string;
  times: string[];
  /**
   * Left out for single dates. An empty object still means a recurrence: `daily` without changes.
   */
  every?: Partial<TreatmentRecurrence>;
  answered?: string[];
  due: string[];
}

function todos({ now, times, every, answered = [] }: Schedule): Date[] {
  // `findAnswers` looks only at `assignedDate`, so a skipped dose would be closed in the same way
  // as a taken one.
  const pastTimes = answered.map((time) => ({ isOnTime: true, isSkipped: false, assignedDate: stored(time) }) as const);
  const recurrence = every ? { ...daily, ...every } : { weeklyDays: [] as [] };
  const item = { scheduledTimes: times.map(stored), recurrence, pastTimes };
  const all = dueTimes(item, new Date(now));
  const answers = findAnswers(all, item);
  // Answers and doses share their indexes, so a dose is open if there is nothing at its index.
  return all.filter((_, index) => !answers[index]).map((time) => new Date(time));
}

// `endAfter` counts for each time of day separately: with 2 times and `endAfter: 2` there are 4
// doses, and one answer leaves 3. The week ahead includes its last moment, so from 10 January,
// 12:00 a dose on 17 January at 12:00 is listed, but not one at 12:01. On 31 March, 03:30 doesn't
// exist and becomes 04:30; the next day is at 03:30 again, because days are counted from the first
// dose.
test.each<[string, Schedule]>([
  [
    'several hours a day, entered in any order, until a date',
    {
      now: '2024-01-10T12:00',
      times: ['2024-01-09T20:00', '2024-01-09T08:00'],
      every: until('2024-01-11T09:00'),
      due: ['01-09 08:00', '01-09 20:00', '01-10 08:00', '01-10 20:00', '01-11 08:00'],
    },
  ],
  [
    'so often at each time of day, what was taken included',
    {
      now: '2024-01-10T12:00',
      times: ['2024-01-09T20:00', '2024-01-09T08:00'],
      every: { endAfter: 2 },
      answered: ['2024-01-09T08:00'],
      due: ['01-09 20:00', '01-10 08:00', '01-10 20:00'],
    },
  ],
  [
    'on Mondays and Wednesdays, begun on a Tuesday',
    {
      now: '2024-01-10T12:00',
      times: ['2024-01-09T08:00'],
      every: { patternType: 2, weeklyDays: [1, 3], endAfter: 2 },
      due: ['01-10 08:00', '01-15 08:00'],
    },
  ],
  ['on no day', { now: '2024-01-10T12:00', times: ['2024-01-09T08:00'], every: { patternType: 2 }, due: [] }],
  [
    'from Monday to Friday, begun on a Friday',
    {
      now: '2024-01-08T12:00',
      times: ['2024-01-05T08:00'],
      every: { dailyType: 2, endAfter: 3 },
      due: ['01-05 08:00', '01-08 08:00', '01-09 08:00'],
    },
  ],
  [
    'every third day, for a week ahead',
    {
      now: '2024-01-10T12:00',
      times: ['2024-01-08T12:00'],
      every: { days: 3 },
      due: ['01-08 12:00', '01-11 12:00', '01-14 12:00', '01-17 12:00'],
    },
  ],
  [
    'a week ahead ends at this minute',
    { now: '2024-01-10T11:59', times: ['2024-01-16T12:00'], every: {}, due: ['01-16 12:00'] },
  ],
  [
    'an end at the very time of a dose',
    {
      now: '2024-01-10T12:00',
      times: ['2024-01-09T08:00'],
      every: until('2024-01-10T08:00'),
      due: ['01-09 08:00', '01-10 08:00'],
    },
  ],
  [
    'an end one millisecond before it',
    {
      now: '2024-01-10T12:00',
      times: ['2024-01-09T08:00'],
      every: until('2024-01-10T07:59:59.999'),
      due: ['01-09 08:00'],
    },
  ],
  [
    'the clock goes forward and skips an hour',
    {
      now: '2024-03-31T12:00',
      times: ['2024-03-30T03:30', '2024-03-30T08:00'],
      every: { endAfter: 3 },
      due: ['03-30 03:30', '03-30 08:00', '03-31 04:30', '03-31 08:00', '04-01 03:30', '04-01 08:00'],
    },
  ],
  [
    'the clock goes back and repeats an hour',
    {
      now: '2024-10-27T12:00',
      times: ['2024-10-26T03:30'],
      every: { endAfter: 3 },
      due: ['10-26 03:30', '10-27 03:30', '10-28 03:30'],
    },
  ],
  [
    '29 February',
    {
      now: '2024-03-01T12:00',
      times: ['2024-02-28T08:00'],
      every: { endAfter: 3 },
      due: ['02-28 08:00', '02-29 08:00', '03-01 08:00'],
    },
  ],
  [
    'the last day of a month',
    {
      now: '2024-01-31T12:00',
      times: ['2024-01-31T08:00'],
      every: { days: 2, endAfter: 2 },
      due: ['01-31 08:00', '02-02 08:00'],
    },
  ],
  [
    'every 0 days counts as every day',
    { now: '2024-01-09T12:00', times: ['2024-01-09T08:00'], every: { days: 0, endAfter: 1 }, due: ['01-09 08:00'] },
  ],
  ['no times at all', { now: '2024-01-10T12:00', times: ['2024-01-09T08:00'], every: { endAfter: 0 }, due: [] }],
  [
    'an end that nobody can read: only the week ahead ends it',
    {
      now: '2024-01-10T12:00',
      times: ['2024-01-16T08:00'],
      every: { rangeType: 2, endBy: 'soon' },
      due: ['01-16 08:00', '01-17 08:00'],
    },
  ],
  [
    'single dates: one is answered, one is missed, one is too far ahead',
    {
      now: '2024-01-10T12:00',
      times: ['2024-01-01T08:00', '2024-01-02T08:00', '2024-01-17T12:00', '2024-01-17T12:01'],
      answered: ['2024-01-01T08:00'],
      due: ['01-02 08:00', '01-17 12:00'],
    },
  ],
  [
    'two at one minute need two answers',
    {
      now: '2024-01-09T12:00',
      times: ['2024-01-09T08:00', '2024-01-09T08:00', '2024-01-09T09:00'],
      every: { endAfter: 1 },
      answered: ['2024-01-09T08:00'],
      due: ['01-09 08:00', '01-09 09:00'],
    },
  ],
])('%s', (_, schedule) => {
  expect(todos(schedule).map(shown)).toEqual(schedule.due);
});

test('the next dose is found months after the eve of summer time', () => {
  const weekends = { ...daily, patternType: 2 as const, weeklyDays: [0, 6] };
  // The first step, from 30 to 31 March, has only 23 hours. `firstDose` rounds it to a whole day
  // and starts its search at index 68, from where it goes up to 70, which is 8 June. Dividing the
  // 1670 hours by 23 would start it at 71, already past that dose, and the search never goes back.
  const next = firstDose(Date.parse('2024-06-08T12:00'), new Date('2024-03-30T21:00'), weekends);
  expect(shown(new Date(next))).toBe('06-08 21:00');
});
