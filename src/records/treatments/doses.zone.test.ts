/*
 * Simulates patients who take, forget or skip doses, fly to other time zones and edit their
 * schedules, and checks which doses are then open. A test sets the zone of the process with `go`,
 * builds a schedule, may send it through the real dates form in `changeDates`, and compares what
 * `open` returns with the expected instants. `open` takes the due times and drops those that have
 * an answer. The zone is shared by the whole process and isn't restored, so a test has to set it
 * before it reads or builds local dates. Tests that edit a schedule also fake the clock, because
 * the form and the stored update time depend on the present moment.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { calendar, formatDate } from '../../localization';
import { fakeServices } from '../../shell/fake-services';
import type { TreatmentItem, TreatmentRecurrence } from '../model/treatment';
import { withAnswers } from '../reminders/doses';
import { TreatmentSetDatesViewModel } from './creator/treatment-set-dates-view-model';
import { findAnswers } from './open-doses';
import { dueTimes } from './recurrence';
import type { Schedule } from './schedule';
import { endOfDay, readHere } from './schedule-place';

/**
 * The zones differ in more than their offset. Sofia and New York change their clocks on different
 * days, Istanbul and Kolkata have no summer time, Kolkata is off by half an hour, and summer time
 * in Auckland falls in the northern winter.
 */
type Place = 'Europe/Sofia' | 'America/New_York' | 'Europe/Istanbul' | 'Asia/Kolkata' | 'Pacific/Auckland';

/**
 * Because the list is typed as `Place[]`, its length is unknown to the compiler, and the names
 * below need a `!` wherever a `Place` is expected.
 */
const [sofia, newYork, istanbul, kolkata, auckland]: Place[] = [
  'Europe/Sofia',
  'America/New_York',
  'Europe/Istanbul',
  'Asia/Kolkata',
  'Pacific/Auckland',
];

/**
 * Node applies an assignment to TZ to all later `Date` calls in the process. Dates that were built
 * before keep their instant, but their local hours and days are read differently from then on.
 */
const go = (place: Place) => {
  process.env.TZ = place;
  calendar.update();
};
/**
 * Returns the due times without an answer, as dates. The result may reach beyond `now`, so callers
 * that want only overdue doses have to filter it themselves.
 */
function open(item: Schedule, now: Date): Date[] {
  const times = dueTimes(item, now);
  const answers = findAnswers(times, item);
  // The two arrays are joined by their index, so `findAnswers` must get exactly the list that is
  // filtered here.
  return times.filter((_, index) => !answers[index]).map((time) => new Date(time));
}

// Runs after failed tests too, so a faked date can't leak into the next test. `void` drops the
// return value of the call.
afterEach(() => void vi.useRealTimers());

const HOUR = 3_600_000;
/**
 * This is a fixed length. A local day on which the clocks change lasts 23 or 25 hours, so steps by
 * `DAY` can end at another local hour.
 */
const DAY = 24 * HOUR;
/**
 * Base for the schedules below. Those that end by a date keep `rangeType` 2 and add `endBy`; those
 * that end after a number of doses set `rangeType` to 1 and use `endAfter`. Many spreads also give
 * a new `weeklyDays`, since `as const` makes this one readonly.
 */
const daily = { patternType: 1, dailyType: 1, days: 1, weeks: 1, rangeType: 2, endAfter: 10, weeklyDays: [] } as const;

/** `gaps`: least and greatest number of hours between two doses, without travelling */
const patterns: Record<string, { hours: number[]; every?: Partial<TreatmentRecurrence>; gaps: [number, number] }> = {
  'once a day': { hours: [8], gaps: [24, 24] },
  'twice a day': { hours: [8, 20], gaps: [12, 12] },
  'four times a day': { hours: [0, 6, 12, 18], gaps: [6, 6] },
  'four times, but not at night': { hours: [8, 12, 16, 20], gaps: [4, 12] },
  'weekly, early on Monday': { hours: [6], every: { patternType: 2, weeklyDays: [1] }, gaps: [168, 168] },
  'weekly, late on Saturday': { hours: [23], every: { patternType: 2, weeklyDays: [6] }, gaps: [168, 168] },
  'from Monday to Friday': { hours: [1, 19], every: { dailyType: 2 }, gaps: [6, 54] },
  'every three days': { hours: [7], every: { days: 3 }, gaps: [72, 72] },
};

/**
 * The patient spends an equal part of the six weeks in each place of the list. The first place is
 * the home in which the hours of the schedule are set.
 */
const journeys: Record<string, Place[]> = {
  'stays at home': [sofia!],
  'there and back': [sofia!, newYork!, sofia!],
  'to a country without summer time': [sofia!, istanbul!],
  'half an hour more': [newYork!, kolkata!, newYork!],
  'from winter to summer': [sofia!, auckland!, sofia!],
  'around the world': [newYork!, auckland!, kolkata!, istanbul!, sofia!, newYork!],
};

/**
 * Both are Mondays, and six weeks from either contain changes of the clocks. By the usual rules,
 * from 8 October these are 28 October in Sofia and 4 November in New York. From 4 March they are
 * 10 March in New York, 31 March in Sofia and 7 April in Auckland.
 */
const starts = ['2029-10-08', '2030-03-04'];

const WEEKS = 6;

/**
 * Walks through the journey hour by hour and answers doses as they come up. Returns the hours
 * since the start at which a new dose was asked for. With one dose a day at 8:00 and no travelling
 * or clock change, that is 8, 32, 56 and so on.
 */
function travel(places: Place[], { hours, every }: (typeof patterns)[string], start: string): number[] {
  // The zone has to be set before the next line, because a time without an offset is read as local
  // time. `first` is thus midnight at home.
  go(places[0]!);
  const first = new Date(`${start}T00:00`);
  // The schedule below holds this same array, so an answer that is pushed in the loop counts from
  // the next call of `open` on.
  const pastTimes: NonNullable<Schedule['pastTimes']> = [];
  // The end lies 200 days after the start, far behind the 42 days of the journey, so that it can't
  // be the reason why a dose isn't asked for.
  const item: Schedule = {
    scheduledTimes: hours.map((hour) => new Date(new Date(first).setHours(hour)).toISOString()),
    recurrence: {
      ...daily,
      weeklyDays: [],
      endBy: endOfDay(new Date(first.getTime() + 200 * DAY)).toISOString(),
      ...every,
    },
    pastTimes,
  };
  const asked: number[] = [];
  // Number of doses left without an answer so far. They stay open for the rest of the journey, so
  // this is also the number of open doses to expect when nothing new is due.
  let forgotten = 0;
  places.forEach((place, leg) => {
    go(place);
    // Six weeks are 1008 hours. With three places, a leg has 336 hours: 0 to 335, 336 to 671 and
    // 672 to 1007. Rounding up and the strict upper bound would give each hour to exactly one leg
    // even if the length weren't whole.
    const length = (WEEKS * 168) / places.length;
    for (let hour = Math.ceil(leg * length); hour < (leg + 1) * length; hour++) {
      // Counts hours that have really passed, not hours on the clock, so a change of zone neither
      // repeats nor leaves out a step.
      const now = new Date(first.getTime() + hour * HOUR);
      const late = open(item, now).filter((date) => date <= now);
      // At most one dose may be new in an hour. More would mean that an answered dose came back or
      // that one dose is asked for at two times; fewer would mean that a forgotten dose has
      // vanished.
      expect([forgotten, forgotten + 1]).toContain(late.length);
      if (late.length === forgotten) continue;
      asked.push(hour);
      // Every fourth dose is left open on purpose. Any other is answered with its own due time,
      // taken from the end of the list, which relies on the dates being in ascending order.
      if (asked.length % 4 === 0) forgotten++;
      else pastTimes.push({ isOnTime: true, isSkipped: false, assignedDate: late.at(-1)!.toISOString() });
    }
  });
  return asked;
}

/**
 * Six journeys, eight patterns and two starts give 96 cases. `as const` keeps each one a tuple, so
 * the test gets its three arguments with their own types.
 */
const cases = Object.keys(journeys).flatMap((journey) =>
  Object.keys(patterns).flatMap((pattern) => starts.map((start) => [pattern, journey, start] as const)),
);

/** Greatest number of hours by which summer time can change the time between two doses. It is 2 if the patient flies
 *  from a country where summer time has just begun to one where it has just ended. */
const BETWEEN_PLACES = 2;

test.each(cases)('%s, %s, from %s: each dose is asked for once, in its time', (pattern, journey, start) => {
  const { gaps } = patterns[pattern]!;
  const asked = travel(journeys[journey]!, patterns[pattern]!, start);
  // Turns the hours into distances: 8, 32, 56 become 24, 24.
  const between = asked.slice(1).map((hour, index) => hour - asked[index]!);
  // The limits are wide enough for summer time, but not for a flight. Once a day allows 22 to 26
  // hours. If a dose moved to 8:00 of the new place between Sofia and New York, usually seven
  // hours apart, the distance would be about 17 or 31 hours, and the test would fail.
  expect(Math.min(...between)).toBeGreaterThanOrEqual(gaps[0] - BETWEEN_PLACES);
  expect(Math.max(...between)).toBeLessThanOrEqual(gaps[1] + BETWEEN_PLACES);
});

/**
 * Answers that count as taken on time. Tests that need skipped doses change the flag afterwards.
 */
const answersAt = (...times: string[]): Schedule['pastTimes'] =>
  times.map((assignedDate) => ({ isOnTime: true, isSkipped: false, assignedDate }));
/**
 * A daily schedule whose end lies behind all dates used with it, for tests in which the end
 * doesn't matter.
 */
const until = { ...daily, weeklyDays: [], endBy: '2031-05-01T00:00:00.000Z' };
const mondays = { ...until, patternType: 2, weeklyDays: [1] } as const;

// Each row has a title, the place, the schedule, the present time and the instants that must be
// open. Days of the week belong to the place where the schedule was made: 03:00 UTC is Monday 6:00
// in Sofia but Sunday 23:00 in New York, and `weeklyDays` still says 1. In the row about a removed
// hour, the answer at 17:41 must not be taken for the dose at 19:19 on the same day.
test.each<[string, Place, Schedule, string, string[]]>([
  [
    'Monday 6:00 in Sofia is Sunday in New York',
    newYork!,
    {
      scheduledTimes: ['2030-05-06T03:00:00.000Z'],
      recurrence: { ...mondays, weeklyDays: [1] },
      pastTimes: answersAt(...['05-06', '05-13', '05-20', '05-27', '06-03'].map((day) => `2030-${day}T03:00:00.000Z`)),
    },
    '2030-06-03T20:00Z',
    ['2030-06-10T03:00:00.000Z'],
  ],
  [
    'and so it is before the first one was taken',
    newYork!,
    {
      scheduledTimes: ['2030-05-06T03:00:00.000Z'],
      recurrence: { ...mondays, weeklyDays: [1], endBy: '2030-12-01T21:59:59.999Z' },
    },
    '2030-05-06T12:00Z',
    ['2030-05-06T03:00:00.000Z', '2030-05-13T03:00:00.000Z'],
  ],
  [
    'and so it is when only the first one was taken',
    newYork!,
    {
      scheduledTimes: ['2030-05-06T03:00:00.000Z'],
      recurrence: { ...mondays, weeklyDays: [1] },
      pastTimes: answersAt('2030-05-06T03:00:00.000Z'),
    },
    '2030-05-06T12:00Z',
    ['2030-05-13T03:00:00.000Z'],
  ],
  [
    'an answer on an old list, to an hour that was removed since',
    sofia!,
    {
      scheduledTimes: ['2030-05-06T19:19:00.000Z'],
      recurrence: { ...until, weeklyDays: [] },
      pastTimes: answersAt('2030-05-06T19:19:00.000Z', '2030-05-07T17:41:00.000Z'),
    },
    '2030-05-01T12:00Z',
    ['2030-05-07T19:19:00.000Z'],
  ],
  [
    'single dates are instants everywhere',
    auckland!,
    {
      scheduledTimes: ['2030-03-30T06:00:00.000Z', '2030-03-31T05:00:00.000Z', '2030-04-01T05:00:00.000Z'],
      recurrence: { weeklyDays: [] },
      pastTimes: answersAt('2030-03-30T06:00:00.000Z', '2030-04-01T05:00:00.000Z'),
    },
    '2030-04-08T00:00Z',
    ['2030-03-31T05:00:00.000Z'],
  ],
])('%s', (_, place, item, now, expected) => {
  go(place);
  expect(open(item, new Date(now)).map((date) => date.toISOString())).toEqual(expected);
});

// Columns: the new time in words, the place, the UTC hour of the old doses, how the recurrence
// differs from a daily one, the change, and the next dose. In the first row, the dose of 3 June
// 03:00 UTC was taken on Sunday at 23:00 in New York. Monday 6:00 there would come seven hours
// later, so the next one is due a week after that, on 10 June at 10:00 UTC.
test.each<[string, Place, string, object, { day?: number; hour: number }, string]>([
  ['Monday 6:00 of home', newYork!, '03:00', mondays, { day: 1, hour: 6 }, '2030-06-10T10:00:00.000Z'],
  ['the day after', sofia!, '20:00', { ...mondays, weeklyDays: [0] }, { day: 1, hour: 6 }, '2030-06-10T03:00:00.000Z'],
  ['6:00 of home', newYork!, '03:00', until, { hour: 6 }, '2030-06-04T10:00:00.000Z'],
  ['8:00 of home', auckland!, '05:00', until, { hour: 8 }, '2030-06-03T20:00:00.000Z'],
])('what was taken in the night isn’t due again because it is moved to %s', async (_, place, hour, every, to, next) => {
  // The last dose has to lie before the faked time, noon UTC on 3 June. At 20:00 it must therefore
  // be the one of 2 June. Comparing the hours as text works because they have two digits.
  const days = ['2030-05-27', hour > '12' ? '2030-06-02' : '2030-06-03'];
  const times = days.map((day) => `${day}T${hour}:00.000Z`);
  const item = {
    scheduledTimes: [times[0]!],
    recurrence: { ...until, ...every, endBy: '2030-12-01T21:59:59.999Z' } as TreatmentRecurrence,
    pastTimes: answersAt(...times),
  };
  // Only `Date` is faked. Timers and promises stay real, so awaiting the form can't hang on a
  // clock that nobody moves on.
  vi.useFakeTimers({ now: new Date('2030-06-03T12:00Z'), toFake: ['Date'] });
  go(place);
  const changed = await changeDates(item, (form) => {
    // Compared with `undefined` because 0 is a valid day, Sunday.
    if (to.day !== undefined) form.recurrence.weeklyDays = [to.day];
    setHour(form.recurrenceTimes, 0, to.hour);
  });
  // Looking at the first open dose also proves that no earlier one has come back. If nothing is
  // open, `undefined` makes the comparison fail.
  expect(open(changed, calendar.now())[0]?.toISOString()).toBe(next);
});

// Columns: the change in words, the hours of the day, the present time on 3 June, the change in
// the form, and the hours still open that day. In the first row, 8:00 and 10:00 have been taken by
// 10:30. Moving 8:00 to 7:00 must leave 12:00 and 14:00, without asking for 7:00 on the same day.
test.each<[string, number[], string, (hours: { date: Date }[]) => void, number[]]>([
  ['the first hour becomes earlier', [8, 10, 12, 14], '10:30', (hours) => setHour(hours, 0, 7), [12, 14]],
  ['the first hour is removed', [8, 10, 12, 14], '10:30', (hours) => hours.splice(0, 1), [12, 14]],
  ['the first hour becomes later', [8, 10, 20], '8:30', (hours) => setHour(hours, 0, 9), [10, 20]],
  ['doses are further apart', [8, 11, 14, 17], '11:30', (hours) => setHour(hours, 0, 7), [14, 17]],
  ['a later hour is moved', [8, 10, 12, 14], '10:30', (hours) => setHour(hours, 1, 11), [12, 14]],
  ['a later hour is removed', [8, 10, 12, 14], '12:30', (hours) => hours.splice(1, 1), [14]],
  ['the evening is removed', [7, 22], '6:30', (hours) => hours.splice(1, 1), [7]],
  ['it is due all day long', [0, 2, 4, 6, 8, 10, 12, 14, 16, 18, 20, 22], '20:30', (hours) => hours.splice(3, 1), [22]],
])('when %s, all other doses of the day are still asked for', async (_, hours, now, change, left) => {
  // An ISO time needs two digits for the hour, so `8:30` becomes `08:30`. The offset is written
  // out because the zone is set only in the next line.
  vi.useFakeTimers({ now: new Date(`2030-06-03T${now.padStart(5, '0')}+03:00`), toFake: ['Date'] });
  go(sofia!);
  // Months count from 0, so 5 is June.
  const at = (day: number, hour: number) => new Date(2030, 5, day, hour).toISOString();
  // All doses of 2 June and those of 3 June up to now have been taken. `new Date()` gives the
  // faked time here.
  const taken = [2, 3]
    .flatMap((day) => hours.map((hour) => at(day, hour)))
    .filter((time) => new Date(time) < new Date());
  const item = { scheduledTimes: hours.map((hour) => at(2, hour)), recurrence: until, pastTimes: answersAt(...taken) };
  const changed = await changeDates(item, (form) => change(form.recurrenceTimes));
  const asked = open(changed, new Date(2030, 5, 4, 23));
  const ofDay = (day: number) => asked.filter((date) => date.getDate() === day);
  // On the day of the change, the rest of the old hours stays open. The new hours apply in full
  // from the next day on, which the line below checks by their number.
  expect(ofDay(3).map((date) => date.getHours())).toEqual(left);
  expect(ofDay(4)).toHaveLength(changed.scheduledTimes!.length);
  // A second change, which touches only the end, must not lose what the first one has kept for 3
  // June. The new end, 1 July, lies behind the period that is compared.
  const shorter = await changeDates(changed, (form) => form.setEndBy(new Date(2030, 6, 1)));
  expect(open(shorter, new Date(2030, 5, 4, 23))).toEqual(asked);
});

test('what was taken before a flight isn’t due again because another hour is changed after it', async () => {
  const item = {
    scheduledTimes: ['2030-06-03T05:00:00.000Z', '2030-06-03T17:00:00.000Z'],
    recurrence: until,
    // These doses were taken at 8:00 and 20:00 in Sofia. In winter, the clocks there are an hour behind Istanbul.
    pastTimes: answersAt('2030-12-02T06:00:00.000Z', '2030-12-02T18:00:00.000Z', '2030-12-03T06:00:00.000Z'),
  };
  vi.useFakeTimers({ now: new Date('2030-12-03T12:00Z'), toFake: ['Date'] });
  go(istanbul!);
  const changed = await changeDates(item, (form) => setHour(form.recurrenceTimes, 1, 21));
  // 18:00 UTC is 21:00 in Istanbul. The morning dose of that day was taken at 06:00 UTC, which is
  // 9:00 there; if it weren't recognized after the change, an earlier instant would come first.
  expect(open(changed, calendar.now())[0]?.toISOString()).toBe('2030-12-03T18:00:00.000Z');
});

/**
 * Puts a change through the form as a patient would, and returns the schedule as it is stored
 * afterwards. The result can be passed in again for a further change. Callers set the zone and the
 * faked time first, because both the form and the stored update time use them.
 */
async function changeDates(item: Schedule, change: (form: TreatmentSetDatesViewModel) => unknown): Promise<Schedule> {
  const services = fakeServices({
    loadingTool: { guardSlowSave: (work) => work, tellSaved: () => {} },
    viewService: { leave: () => true },
  });
  // Stands in for the time of the last change: the last answer or, without any, the first
  // scheduled time. Since `item` is spread after it in the next line, an update time that the
  // schedule already carries wins, such as the one from an earlier call.
  const dateUpdated = item.pastTimes?.at(-1)?.assignedDate ?? item.scheduledTimes![0]!;
  const stored = { dateUpdated, ...item } as TreatmentItem;
  // Changes are collected in a copy, so that `read` still returns the state before the change
  // while the form saves.
  const changed = { ...stored };
  const form = new TreatmentSetDatesViewModel(services, stored, {
    setRepeat: () => {},
    read: async () => stored,
    // `takenLate` isn't part of the type `Schedule`, hence the cast. Without a dose that was taken
    // late, the form gets `undefined`.
    readTakenLate: async () => (item as { takenLate?: string }).takenLate,
    // The update time comes last, so it replaces any other one. A later call of `changeDates` then
    // knows when this change was made.
    change: async (changes) => Object.assign(changed, changes, { dateUpdated: calendar.now().toISOString() }),
  });
  change(form);
  // Has to be awaited before returning, because the form saves during this call. If it didn't
  // save, the copy would come back with the old dates.
  await form.onDone();
  return changed;
}

/**
 * Sets the hour in the present zone and keeps the day and the minutes. The entry gets a new
 * `Date`, so another holder of the old one doesn't see the change.
 */
function setHour(hours: { date: Date }[], index: number, hour: number): void {
  const entry = hours[index]!;
  entry.date = new Date(new Date(entry.date).setHours(hour));
}

test('a schedule is read and changed in the days of the place, and means the same at home', () => {
  const item = {
    scheduledTimes: ['2030-05-06T03:00:00.000Z'],
    recurrence: { ...mondays, weeklyDays: [1], endBy: '2030-12-01T21:59:59.999Z' },
  };
  go(newYork!);
  const recurrence = readHere(item);
  // Monday 6:00 in Sofia is Sunday 23:00 in New York, so the form has to show day 0 there. The end
  // moves too: the last moment of 1 December is 21:59:59.999 UTC in Sofia, but 04:59:59.999 UTC of
  // the next day in New York.
  expect(recurrence).toMatchObject({ weeklyDays: [0], endBy: '2030-12-02T04:59:59.999Z' });
  go(sofia!);
  const now = new Date('2030-05-14T12:00Z');
  // Only the recurrence is replaced, while the scheduled times stay the same instants. Read at
  // home again, it must give the same doses, and the line below expects Monday back.
  expect(open({ ...item, recurrence }, now)).toEqual(open(item, now));
  expect(readHere({ ...item, recurrence })).toMatchObject({ weeklyDays: [1] });
});

test.each([['05:00'], ['05:00', '17:00']])(
  'a weekly dose that is taken on an old list at %s isn’t due again because its day was changed meanwhile',
  (...hours) => {
    vi.useFakeTimers({ now: new Date('2030-06-03T18:00Z'), toFake: ['Date'] });
    go(sofia!);
    // The patient sees Mondays from 3 June, but the stored schedule has meanwhile become Tuesdays
    // from 4 June. `day - 2` turns the date into its day of the week: 3 gives 1 and 4 gives 2.
    const [shown, changed] = [3, 4].map((day) => ({
      scheduledTimes: hours.map((hour) => `2030-06-0${day}T${hour}:00.000Z`),
      recurrence: { ...mondays, weeklyDays: [day - 2] },
    })) as unknown as [Schedule, Schedule];
    const item = withAnswers({ ...changed, pastTimes: [] } as unknown as TreatmentItem, {
      answers: answersAt(...shown.scheduledTimes!)!.map((time) => ({ time, count: 1 })),
      shown,
    });
    // The dose taken on Monday, 3 June, stands for the one of Tuesday, 4 June. On Wednesday
    // nothing of this week may be open, so the first open dose is that of Tuesday, 11 June.
    expect(open(item, new Date('2030-06-05T06:00Z'))[0]?.toISOString()).toBe('2030-06-11T05:00:00.000Z');
  },
);

const weekly = { patternType: 2, weeklyDays: [3] } as const;
const [tuesday, wednesday, thursday] = ['06-04', '06-05', '06-06'];
// Columns: title, recurrence, doses taken, time of the change, the change, and the doses still
// due. In the first row, two of three doses were taken at 22:00. On Thursday at 6:30 the hour
// becomes 8:00, which is only ten hours after the last dose, so the third one is due on Friday at
// 8:00 instead of being lost.
test.each<[string, object, string[], string, (form: TreatmentSetDatesViewModel) => unknown, string[]]>([
  [
    'the evening becomes the morning: today’s comes too soon, and is made up',
    { endAfter: 3 },
    [`${tuesday} 22:00`, `${wednesday} 22:00`],
    `${thursday} 06:30`,
    (form) => setHour(form.recurrenceTimes, 0, 8),
    ['06-07 08:00'],
  ],
  [
    'it begins again on the day of a dose, which isn’t asked for twice and counts',
    { endAfter: 3 },
    [`${tuesday} 22:00`, `${wednesday} 22:00`],
    `${wednesday} 22:30`,
    (form) => {
      // The course of three doses starts anew on Wednesday. The dose taken that day at 22:00
      // counts as its first, so 23:00 isn't asked for on the same day, and two doses remain, on 6
      // and 7 June.
      form.setStartDate(calendar.now());
      setHour(form.recurrenceTimes, 0, 23);
    },
    ['06-06 23:00', '06-07 23:00'],
  ],
  [
    'a week’s dose in two parts comes a day later from now on',
    { ...weekly, endAfter: 2 },
    [`${wednesday} 08:00`, `${wednesday} 20:00`],
    `${wednesday} 21:00`,
    (form) => (form.recurrence.weeklyDays = [4]),
    ['06-13 08:00', '06-13 20:00'],
  ],
  [
    'and so it does when one part is still to be taken',
    { ...weekly, endAfter: 2 },
    [`${wednesday} 08:00`],
    `${wednesday} 12:00`,
    (form) => (form.recurrence.weeklyDays = [4]),
    ['06-06 20:00', '06-13 08:00', '06-13 20:00'],
  ],
  [
    'also when the rest of it comes four days later',
    { ...weekly, endAfter: 2 },
    [`${wednesday} 08:00`],
    `${wednesday} 12:00`,
    (form) => (form.recurrence.weeklyDays = [0]),
    ['06-09 20:00', '06-16 08:00', '06-16 20:00'],
  ],
])('%s', async (_, every, taken, now, change, due) => {
  go(sofia!);
  const at = (time: string) => new Date(`2030-${time.replace(' ', 'T')}`);
  vi.useFakeTimers({ now: at(now), toFake: ['Date'] });
  // Rows with their own `patternType` are the weekly ones. They have two hours and begin on
  // Wednesday; the daily ones have one hour and begin on Tuesday.
  const hours = 'patternType' in every ? ['08:00', '20:00'] : ['22:00'];
  const start = 'patternType' in every ? wednesday : tuesday;
  const item = {
    scheduledTimes: hours.map((hour) => at(`${start} ${hour}`).toISOString()),
    recurrence: { ...daily, weeklyDays: [], endBy: '', rangeType: 1, ...every } as TreatmentRecurrence,
    pastTimes: answersAt(...taken.map((time) => at(time).toISOString())),
  };
  const changed = await changeDates(item, change);
  const next = open(changed, at('06-14 12:00')).map((date) => formatDate(date, 'MM-dd HH:mm'));
  expect(next).toEqual(due);
  // Opens the saved schedule in a new form. It must show the number of doses that was entered,
  // such as 3, and not how many of them are left. The days may differ, since some rows change
  // them.
  const { recurrence } = new TreatmentSetDatesViewModel(fakeServices({}), changed, { setRepeat: () => {} });
  expect(recurrence).toMatchObject({ rangeType: 1, ...every, weeklyDays: expect.anything() });
});

test('after a change of hours a weekly course still says when it began', async () => {
  go(sofia!);
  const taken = ['05-06', '05-13', '05-20', '05-27', '06-03'].map((day) => new Date(`2030-${day}T08:00`).toISOString());
  const recurrence: TreatmentRecurrence = { ...mondays, weeklyDays: [1], rangeType: 1, endAfter: 8 };
  vi.useFakeTimers({ now: new Date('2030-06-04T12:00'), toFake: ['Date'] });
  const item = { scheduledTimes: taken.slice(0, 1), recurrence, pastTimes: answersAt(...taken) };
  const changed = await changeDates(item, (form) => setHour(form.recurrenceTimes, 0, 9));
  const form = new TreatmentSetDatesViewModel(fakeServices({}), changed, { setRepeat: () => {} });
  // The start is still that of the first dose, 6 May, and not the date of the change, 4 June.
  expect(formatDate(form.startDate, 'yyyy-MM-dd')).toBe('2030-05-06');
});

type Change = [string, (form: TreatmentSetDatesViewModel) => unknown];
/**
 * Also sets `patternType`, so it can turn a daily schedule into a weekly one.
 */
const onDays =
  (...weeklyDays: number[]) =>
  (form: TreatmentSetDatesViewModel) =>
    Object.assign(form.recurrence, { patternType: 2, weeklyDays });
const atHour = (hour: number) => (form: TreatmentSetDatesViewModel) => setHour(form.recurrenceTimes, 0, hour);
/**
 * Appends 14:00 behind the existing hours, so the list isn't in order. In the row that uses it,
 * 20:00 has already been taken, and 14:00 of the same day must not be asked for afterwards.
 */
const addHour = (form: TreatmentSetDatesViewModel) =>
  form.recurrenceTimes.push({ date: new Date(`2030-${wednesday}T14:00`) });

// Columns: title, days of the week (none means daily), hours, the changes in their order, and the
// next dose. When Monday, Wednesday and Friday become Tuesday, Thursday and Saturday after
// Wednesday’s dose, Thursday would come only a day later, so Saturday, 8 June, is expected.
test.each<[string, number[], string[], Change[], string]>([
  [
    'a weekly medicine is due in time, however often its day is moved',
    [3],
    ['08:00'],
    [
      ['06-05T21:00', onDays(4)],
      ['06-07T21:00', onDays(2)],
    ],
    '06-11T08:00',
  ],
  [
    'a dose that came too soon at another hour is due today again when that is put back',
    [],
    ['22:00'],
    [
      ['06-06T09:00', atHour(8)],
      ['06-06T09:05', atHour(22)],
    ],
    '06-06T22:00',
  ],
  ['one of two days a week becomes the next one', [3, 6], ['08:00'], [['06-05T21:00', onDays(4, 6)]], '06-08T08:00'],
  ['every other day becomes the days between', [1, 3, 5], ['08:00'], [['06-05T21:00', onDays(2, 4, 6)]], '06-08T08:00'],
  ['an hour is added after a later dose', [], ['08:00', '20:00'], [['06-05T21:00', addHour]], '06-06T08:00'],
])('for life: %s', async (_, weeklyDays, hours, changes, next) => {
  go(sofia!);
  const scheduledTimes = hours.map((hour) => new Date(`2030-${wednesday}T${hour}`).toISOString());
  let item: Schedule = {
    scheduledTimes,
    recurrence: { ...until, patternType: weeklyDays.length ? 2 : 1, weeklyDays },
    pastTimes: answersAt(...scheduledTimes),
  };
  // Each change works on the result of the one before it. The clock is set first, because the
  // update time that is saved with one change is what the next one reads.
  for (const [now, change] of changes) {
    vi.useFakeTimers({ now: new Date(`2030-${now}`), toFake: ['Date'] });
    item = await changeDates(item, change);
  }
  expect(open(item, calendar.now())[0]).toEqual(new Date(`2030-${next}`));
});

const everyOtherDay = (form: TreatmentSetDatesViewModel) => Object.assign(form.recurrence, { days: 2 });
const endAfter = (count: number) => (form: TreatmentSetDatesViewModel) =>
  Object.assign(form.recurrence, { endAfter: count });
const startOn = (day: string) => (form: TreatmentSetDatesViewModel) =>
  form.setStartDate(new Date(`2030-06-${day}T12:00`));
const atHours =
  (...hours: number[]) =>
  (form: TreatmentSetDatesViewModel) => {
    // Replaces the whole list with new entries, unlike `atHour`, which moves the first one.
    form.recurrenceTimes = hours.map((hour) => ({ date: new Date(2030, 5, 3, hour) }));
  };
/**
 * The offset is written out because this already runs while the table is built, before a test has
 * set the zone. The functions that take a form run inside the test and can use local times.
 */
const endsOn = (day: string) => ({ rangeType: 2, endBy: new Date(`2030-06-${day}T23:59:59.999+03:00`).toISOString() });
const endBy = (day: string) => (form: TreatmentSetDatesViewModel) => form.setEndBy(new Date(`2030-06-${day}T12:00`));
const atEight = (...days: string[]) => days.map((day) => `${day} 08:00`);
/** Each row contains:
 *  1. the change, in words
 *  2. the recurrence before the change, where it differs from one dose a day
 *  3. the doses that were taken or skipped before the change; `given` is the time at which the last dose was taken, if
 *     that was late
 *  4. the changes that the patient makes in the form, each with its date and time
 *  5. the doses that must be open afterwards
 *
 *  Days without a month are in June 2030. The 3rd is a Monday. */
test.each<
  [string, object, { taken: string[]; skipped?: string[]; given?: string; start?: string }, Change[], string[]]
>([
  [
    '20:00',
    { endAfter: 5 },
    { taken: atEight('03', '04', '05') },
    [['06-05T12:00', atHour(20)]],
    ['06 20:00', '07 20:00'],
  ],
  [
    '20:00, before today’s is taken',
    { endAfter: 5 },
    { taken: atEight('03', '04') },
    [['06-05T12:00', atHour(20)]],
    ['05 20:00', '06 20:00', '07 20:00'],
  ],
  [
    'every other day',
    { endAfter: 5 },
    { taken: atEight('03', '04', '05') },
    [['06-05T12:00', everyOtherDay]],
    atEight('06', '08'),
  ],
  [
    'twice a day',
    { endAfter: 5 },
    { taken: atEight('03', '04', '05') },
    [['06-05T12:00', (form) => form.recurrenceTimes.push({ date: new Date('2030-06-03T20:00') })]],
    ['05 20:00', '06 08:00', '06 20:00', '07 08:00', '07 20:00'],
  ],
  [
    'Thursdays',
    { ...weekly, weeklyDays: [1], endAfter: 3 },
    { taken: atEight('03') },
    [['06-05T12:00', onDays(4)]],
    atEight('13', '20'),
  ],
  [
    '20:00, with the next days skipped',
    { endAfter: 5 },
    { taken: atEight('03'), skipped: atEight('04', '05', '06') },
    [['06-05T12:00', atHour(20)]],
    ['07 20:00'],
  ],
  // Cases in which the last dose was taken late.
  [
    'the day on which a week’s dose was taken at last',
    { ...weekly, weeklyDays: [1], endAfter: 3 },
    { taken: atEight('03', '10'), given: '06-14T09:00' },
    [['06-14T09:05', onDays(5)]],
    atEight('21'),
  ],
  [
    'the hour at which yesterday’s was taken at last',
    { endAfter: 4 },
    { taken: ['03 22:00', '04 22:00'], given: '06-05T10:00' },
    [['06-05T10:05', atHour(10)]],
    ['06 10:00', '07 10:00'],
  ],
  [
    'an hour later, after one of the next days was skipped',
    { endAfter: 5 },
    { taken: ['03 22:00', '04 22:00'], skipped: ['07 22:00'], given: '06-05T10:00' },
    [['06-05T10:05', atHour(11)]],
    ['06 11:00', '08 11:00'],
  ],
  [
    'another start, on the day on which the last one was taken at last',
    { ...weekly, weeklyDays: [1], rangeType: 2, endBy: '2030-06-25T00:00:00.000Z' },
    { taken: atEight('03', '10'), given: '06-14T09:00' },
    [
      [
        '06-14T09:05',
        (form) => {
          // Both changes reach the form before it saves, so they are stored as one. The dose of
          // Monday the 10th, taken on Friday the 14th, covers the new start on that day, and the
          // next one is due on the 21st.
          startOn('14')(form);
          onDays(5)(form);
        },
      ],
    ],
    atEight('21'),
  ],
  [
    'another start, before a day that was skipped',
    { rangeType: 2, endBy: '2030-06-10T00:00:00.000Z' },
    { taken: atEight('03'), skipped: atEight('07') },
    [['06-03T10:00', startOn('06')]],
    atEight('06', '08', '09'),
  ],
  // Cases with several changes, one after the other.
  [
    'Tuesdays, after another hour',
    { ...weekly, weeklyDays: [1], endAfter: 3 },
    { taken: atEight('03') },
    [
      ['06-08T10:00', atHour(9)],
      ['06-09T10:00', onDays(2)],
    ],
    ['11 09:00', '18 09:00'],
  ],
  [
    '8:00, 14:00 and 21:00 on the last day, after the wrong hour was moved to 21:00 first',
    { endAfter: 1 },
    { taken: atEight('03') },
    [
      ['06-03T09:00', atHours(8, 14, 20)],
      ['06-03T09:05', atHours(14, 20, 21)],
      ['06-03T09:06', atHours(8, 14, 21)],
    ],
    ['03 14:00', '03 21:00'],
  ],
  [
    '7:00, 8:00 and 20:00, after 8:00 was overwritten first',
    { endAfter: 2 },
    { taken: atEight('03') },
    [
      ['06-03T09:00', atHours(8, 20)],
      ['06-03T09:05', atHours(7, 20)],
      ['06-03T09:06', atHours(7, 8, 20)],
    ],
    ['03 20:00', '04 07:00', '04 08:00', '04 20:00'],
  ],
  [
    '7:00, 12:00 and 14:00, after noon was overwritten first',
    { endAfter: 2 },
    { taken: ['03 12:00'] },
    [
      ['06-03T12:30', atHours(12, 14)],
      ['06-03T13:00', atHours(7, 14, 22)],
      ['06-03T13:01', atHours(7, 12, 14)],
    ],
    ['03 14:00', '04 07:00', '04 12:00', '04 14:00'],
  ],
  // Cases in which doses were missed.
  [
    '20:00, after this Monday’s was forgotten',
    { ...weekly, weeklyDays: [1], endAfter: 3 },
    { taken: atEight('03') },
    [['06-11T10:00', atHour(20)]],
    ['10 20:00', '17 20:00'],
  ],
  [
    'Tuesdays, after the last one was taken on Saturday and this Monday’s forgotten',
    { ...weekly, weeklyDays: [1], endAfter: 3 },
    { taken: atEight('03'), given: '06-08T10:00' },
    [['06-12T10:00', onDays(2)]],
    atEight('11', '18'),
  ],
  [
    'Thursdays, after this Monday’s was forgotten and the next one skipped',
    { ...weekly, weeklyDays: [1], endAfter: 4 },
    { taken: atEight('03'), skipped: atEight('17') },
    [['06-11T10:00', onDays(4)]],
    ['13 08:00', '27 08:00'],
  ],
  [
    'Sundays, as it was entered on the wrong day',
    { ...weekly, weeklyDays: [3], endAfter: 2 },
    { taken: [], start: '05 08:00' },
    [['06-04T10:00', onDays(0)]],
    atEight('09', '16'),
  ],
  [
    'twice a day, after this Monday’s was forgotten',
    { ...weekly, weeklyDays: [1], endAfter: 3 },
    { taken: atEight('03') },
    [['06-11T10:00', (form) => form.recurrenceTimes.push({ date: new Date('2030-06-03T20:00') })]],
    ['10 08:00', '17 08:00', '17 20:00'],
  ],
  [
    '20:00, after yesterday’s was forgotten',
    { endAfter: 4 },
    { taken: atEight('03') },
    [['06-05T07:00', atHour(20)]],
    ['05 20:00', '06 20:00'],
  ],
  // Cases in which the patient lengthens a course that has ended.
  [
    'more doses, before the next would have been due',
    { days: 14, endAfter: 1 },
    { taken: atEight('03') },
    [['06-12T10:00', endAfter(2)]],
    atEight('17'),
  ],
  [
    'more doses, after the next would have been due',
    { days: 14, endAfter: 1 },
    { taken: atEight('03') },
    [['06-20T10:00', endAfter(2)]],
    atEight('20'),
  ],
  // Cases in which the patient has skipped doses in advance.
  [
    'noon, after the days before an operation were skipped',
    { endAfter: 6 },
    { taken: atEight('03'), skipped: atEight('04', '05', '06') },
    [['06-03T10:00', atHour(12)]],
    ['07 12:00', '08 12:00'],
  ],
  [
    'Wednesdays, after the next Monday was skipped',
    { ...weekly, weeklyDays: [1], endAfter: 3 },
    { taken: atEight('03'), skipped: atEight('10') },
    [['06-03T10:00', onDays(3)]],
    atEight('19'),
  ],
  [
    'noon, before the days of an operation, and before today’s is taken',
    { endAfter: 8 },
    { taken: atEight('03'), skipped: atEight('06', '07') },
    [['06-04T07:00', atHour(12)]],
    ['04 12:00', '05 12:00', '08 12:00', '09 12:00', '10 12:00'],
  ],
  [
    'and so it is for life, however often the hour is changed',
    { rangeType: 2, endBy: '2030-06-10T00:00:00.000Z' },
    { taken: atEight('03'), skipped: atEight('06', '07') },
    [
      ['06-04T07:00', atHour(12)],
      ['06-04T07:01', atHour(20)],
    ],
    ['04 20:00', '05 20:00', '08 20:00', '09 20:00'],
  ],
  [
    'an earlier hour, before the days of an operation, and before today’s is taken',
    { endAfter: 5 },
    { taken: ['03 20:00'], skipped: ['05 20:00', '06 20:00'] },
    [['06-04T09:00', atHour(12)]],
    ['04 12:00', '07 12:00'],
  ],
  [
    'every other day, with a skipped one between',
    { endAfter: 8 },
    { taken: atEight('03'), skipped: atEight('06', '07') },
    [['06-04T07:00', everyOtherDay]],
    atEight('04', '08', '10', '12', '14'),
  ],
  [
    'Wednesdays, before this Monday’s is taken and after the next one was skipped',
    { ...weekly, weeklyDays: [1], endAfter: 4 },
    { taken: atEight('03'), skipped: atEight('17') },
    [['06-10T07:00', onDays(3)]],
    atEight('12', '26'),
  ],
  // Cases in which the patient has chosen a later start.
  [
    'Fridays, during a pause',
    { ...weekly, weeklyDays: [1], rangeType: 2, endBy: '2030-07-01T00:00:00.000Z' },
    { taken: atEight('03') },
    [
      ['06-04T10:00', startOn('17')],
      ['06-06T10:00', onDays(5)],
    ],
    atEight('21', '28'),
  ],
  // Cases with an end date.
  [
    'Mondays, of which none comes before the end',
    endsOn('07'),
    { taken: atEight('03', '04', '05') },
    [['06-05T12:00', onDays(1)]],
    atEight('10'),
  ],
  [
    'Thursdays, of which the only one before the end comes too soon',
    { ...weekly, weeklyDays: [1], ...endsOn('07') },
    { taken: atEight('03') },
    [['06-04T12:00', onDays(4)]],
    atEight('13'),
  ],
  [
    'a later end, before the next dose',
    { ...weekly, weeklyDays: [1], ...endsOn('05') },
    { taken: atEight('03') },
    [['06-05T12:00', endBy('07')]],
    atEight('10'),
  ],
  [
    'an earlier end, right after the last dose that is wanted',
    { ...weekly, weeklyDays: [1], ...endsOn('24') },
    { taken: atEight('03') },
    [['06-03T12:00', endBy('05')]],
    [],
  ],
  [
    'an earlier end and 9:00, before the first dose',
    { ...weekly, weeklyDays: [1], ...endsOn('24') },
    { taken: [], start: '05 08:00' },
    [
      [
        '06-04T12:00',
        (form) => {
          // The first Monday of this schedule is the 10th, which lies behind the new end, the 6th.
          // One dose is still expected on that Monday, at the new hour.
          endBy('06')(form);
          atHour(9)(form);
        },
      ],
    ],
    ['10 09:00'],
  ],
  [
    'an end today, after the hour was changed and today’s was taken',
    endsOn('24'),
    { taken: atEight('03') },
    [
      ['06-03T12:00', atHour(20)],
      ['06-03T12:05', endBy('03')],
    ],
    [],
  ],
  [
    'a date in place of a number, without choosing one',
    { ...weekly, weeklyDays: [1], endAfter: 3, endBy: endsOn('05').endBy },
    { taken: atEight('03') },
    [['06-04T12:00', (form) => form.setRangeType(2)]],
    atEight('10', '17'),
  ],
  ['20:00, after the last one was taken', endsOn('05'), { taken: atEight('05') }, [['06-05T12:00', atHour(20)]], []],
  ['Mondays, once it was over', endsOn('05'), { taken: atEight('03') }, [['06-08T12:00', onDays(1)]], []],
  [
    'another start, behind the end',
    endsOn('07'),
    { taken: atEight('03') },
    [['06-03T12:00', startOn('20')]],
    atEight('20', '21', '22', '23', '24', '25', '26', '27'),
  ],
])(
  'what is left after a change to %s',
  async (_, every, { taken, skipped = [], given, start = taken[0]! }, changes, left) => {
    // By default, a schedule starts with the first dose that was taken. Rows without any taken
    // dose therefore have to give `start`.
    go(sofia!);
    const iso = (time: string) => new Date(`2030-06-${time.replace(' ', 'T')}`).toISOString();
    const first = new Date(`2030-${changes[0]![0]}`);
    vi.useFakeTimers({ now: first, toFake: ['Date'] });
    const before = {
      scheduledTimes: [iso(start)],
      recurrence: { ...daily, weeklyDays: [], endBy: '', rangeType: 1, ...every } as TreatmentRecurrence,
      pastTimes: answersAt(...taken.map(iso)),
      takenLate: given && new Date(`2030-${given}`).toISOString(),
    } as Schedule as TreatmentItem;
    // `answersAt` marks doses as taken, so the flag is turned here. Skipped doses may lie after
    // the time of the change.
    const answers = answersAt(...skipped.map(iso))!.map((time) => ({ time: { ...time, isSkipped: true }, count: 1 }));
    let item: Schedule = withAnswers(before, { answers });
    // Skipping counts as done at the time of the first change. Otherwise `changeDates` could take
    // the date of the last answer as the update time, and a dose skipped in advance, such as that
    // of the 7th, would put it after a change on the 4th.
    if (skipped.length) item = { ...item, dateUpdated: first.toISOString() } as Schedule;
    for (const [now, change] of changes) {
      vi.useFakeTimers({ now: new Date(`2030-${now}`), toFake: ['Date'] });
      item = await changeDates(item, change);
    }
    const asked = open(item, new Date('2030-06-25T12:00')).map((date) => formatDate(date, 'dd HH:mm'));
    expect(asked).toEqual(left);
  },
);

const untilDecember = { endBy: '2030-12-01T21:59:59.999Z' };
// Columns: when the change is made, the hours, the old days, the new days, the date in June, and
// what else differs in the recurrence. In the first row, Monday’s dose is taken at 20:00, and at
// 23:00 Monday and Thursday become Tuesday and Thursday. From then on, doses may fall on those two
// days only.
test.each<[string, string[], number[], number[], number, object]>([
  ['on its first day', ['20:00'], [1, 4], [2, 4], 3, {}],
  ['late in the evening', ['22:00'], [1, 4], [2, 4], 3, untilDecember],
  ['with two hours', ['08:00', '20:00'], [1], [2], 3, {}],
  ['on a later day', ['22:00'], [2, 3], [2, 4, 5], 5, untilDecember],
  ['to no day at all', ['20:00'], [1], [], 3, {}],
])('a schedule whose days are changed after a dose, %s, is due on the new ones', async (...facts) => {
  const [, hours, from, to, day, end] = facts;
  vi.useFakeTimers({ now: new Date(`2030-06-0${day}T23:00+03:00`), toFake: ['Date'] });
  go(sofia!);
  const scheduledTimes = hours.map((hour) => new Date(`2030-06-03T${hour}`).toISOString());
  const shown = { scheduledTimes, recurrence: { ...mondays, weeklyDays: from, ...end } };
  // All doses that were due by now on the old days are treated as taken. For Tuesday and
  // Wednesday, changed on 5 June, these are the doses of the 4th and the 5th.
  const taken = open(shown, calendar.now()).filter((date) => date < calendar.now());
  const answers = answersAt(...taken.map((date) => date.toISOString()))!;
  const move = (form: TreatmentSetDatesViewModel) => {
    form.recurrence.weeklyDays = to;
  };
  // `late`: another device still shows the old days. Its answers arrive only after the days were changed.
  const answered = await changeDates({ ...shown, pastTimes: answers }, move);
  const late = withAnswers((await changeDates(shown, move)) as TreatmentItem, {
    answers: answers.map((time) => ({ time, count: 1 })),
    shown,
  });
  // Changes the hour of a schedule whose days were changed before. The second change must not
  // bring back the old days.
  const later = await changeDates({ ...answered, pastTimes: answers }, (form) => setHour(form.recurrenceTimes, 0, 21));
  for (const item of [answered, late, later]) {
    // Uses the due times without regard to answers and keeps those after the faked time. More than
    // a week remains until 14 June, so each of the new days occurs at least once.
    const next = dueTimes(item, new Date('2030-06-14T12:00Z')).filter((time) => time > Date.now());
    // The set merges repeated days, such as those with two hours. If no day is left, the list must
    // be empty.
    expect([...new Set(next.map((time) => new Date(time).getDay()))].sort()).toEqual(to);
  }
});
