import { calendar, scheduledDatesHelper } from '../../localization';
import type { IsoDate } from '../../shell/requests/wire-types';
import type { TreatmentItem, TreatmentPastTime, TreatmentRecurrence } from '../model/treatment';
import { asEntered, endOfCourse, onDay } from './as-entered';
import { findAnswers } from './open-doses';
import { countDays, dueTimes, firstDose, intervalOf } from './recurrence';
import { sameHour } from './same-hour';
import { isRecurring, type Schedule } from './schedule';
import { endOfDay } from './schedule-place';
import { byHour } from './schedule-text';

const DAY = 86_400_000;

/** `takenLate`: time at which the last dose was taken, if that was after its planned day. */
type Stored = Schedule & Partial<Pick<TreatmentItem, 'dateUpdated'>> & { takenLate?: IsoDate };
type Course = { recurrence: TreatmentRecurrence; scheduledTimes: string[] };

/** Returns the schedule to store after a change. Answered doses stay answered. `isNew`: the start date was changed. */
export function goOn(entered: Schedule, stored: Stored, isNew: boolean): Schedule {
  const { recurrence, scheduledTimes = [] } = entered;
  if (!isRecurring(recurrence)) return { recurrence, scheduledTimes };
  const known = asEntered(stored);
  const today = scheduledDatesHelper.getToday().getTime();
  const start = Math.max(today, startOfDay(scheduledTimes[0]!));
  const open = openFrom(today, stored, entered);
  const last = lastDose(stored, Math.min(...open));
  if (!isRecurring(known.recurrence) || (isNew && Math.max(last.planned, last.taken) < start)) {
    const far = farFrom(last, stored, entered);
    // If the item was taken on single dates before, there was no interval. So the new schedule doesn't have to keep a
    // distance to the last dose.
    const from = isRecurring(known.recurrence) ? Math.max(start, far.day, far.time) : start;
    const begins = scheduledTimes.map((time) => toIso(firstDose(from, new Date(time), recurrence))).sort();
    return {
      recurrence: withDose(recurrence, begins),
      scheduledTimes: begins,
      ...moveSkipped({ recurrence, scheduledTimes: begins }, stored, open).changed,
    };
  }

  const keepsDays = !isNew && daysOf(known) === daysOf(entered);
  /** true if the patient has changed nothing but the end, and the course isn't over yet */
  const isSame = keepsDays && hoursOf(known) === hoursOf(entered) && dueTimes(stored).at(-1)! >= today;
  const { begins, first, left } = isSame
    ? { begins: stored.scheduledTimes!, first: stored.scheduledTimes![0]!, left: countDays(stored) }
    : moveRow({ recurrence, scheduledTimes }, stored, open, last, keepsDays);
  const { changed, days } = isSame ? unmoved : moveSkipped({ recurrence, scheduledTimes: begins }, stored, open);
  if (recurrence.rangeType === 2) {
    const [end, before] = [recurrence, known.recurrence].map(({ endBy }) => Date.parse(endBy)) as [number, number];
    /** true if the patient ends a course of which a dose was already taken or skipped */
    const isStopped = end < before && startOfDay(end) <= today && stored.pastTimes?.length;
    // Keeps the end date in these cases, because `withDose` could remind the patient of a dose after that date.
    const stands = (keepsDays && end === before) || Math.max(end, before) < today || isStopped;
    return { recurrence: stands ? recurrence : withDose(recurrence, begins), scheduledTimes: begins, ...changed };
  }
  const count = recurrence.endAfter - (isNew ? 0 : countDays(known) - left);
  const rest = { ...recurrence, endAfter: count + days.length + 1 };
  const dates = dueTimes({ scheduledTimes: [first], recurrence: rest });
  const tooMuch = dates.filter((time) => !days.includes(startOfDay(time)))[count]!;
  const end = dates.filter((time) => time < tooMuch).at(-1);
  // The changed course gets an end date, because its number of days would be counted again from the new start.
  const endBy = endOfCourse(new Date(end ?? Date.parse(first) - DAY)).toISOString();
  return { recurrence: { ...recurrence, rangeType: 2, endBy }, scheduledTimes: begins, ...changed };
}

/** Moves an end date that lies before the first dose to the day of that dose. Otherwise the medicine would look
 *  planned, but the patient would never be reminded. */
function withDose(recurrence: TreatmentRecurrence, begins: readonly string[]): TreatmentRecurrence {
  const first = Math.min(...begins.map((time) => firstDose(Date.parse(time), new Date(time), recurrence)));
  // The comparison is negated on purpose. If the end date can't be read (NaN), the recurrence stays as it is.
  if (recurrence.rangeType !== 2 || !(Date.parse(recurrence.endBy) < first)) return recurrence;
  return { ...recurrence, endBy: endOfDay(new Date(first)).toISOString() };
}

/** Returns the planned times of all doses that the patient can still take. */
function openFrom(today: number, stored: Schedule, entered: Schedule): ReadonlySet<number> {
  // Leaves out a daily tablet missed yesterday, because the patient must not take it together with today's.
  const since = sameHour(new Date(today))(-Math.floor(leastDays(stored, entered)));
  const planned = dueTimes(stored);
  const answers = findAnswers(planned, stored);
  return new Set(planned.filter((time, index) => time >= since && !answers[index]));
}

/** Moves the remaining days of a course to their new dates.
 *
 *  Examples of changes on Wednesday at noon. The daily course was planned from Monday to Friday at 8:00, the weekly one
 *  for this Monday and the next two.
 *
 *  | answered                      | changed to      | doses that are left                                        |
 *  | ----------------------------- | --------------- | ---------------------------------------------------------- |
 *  | Mon Tue Wed                   | 20:00           | Thu Fri, 20:00                                             |
 *  | Mon Tue                       | 20:00           | Wed Thu Fri, 20:00                                         |
 *  | Mon Tue Wed                   | every other day | Thu Sat                                                    |
 *  | Mon Tue Wed                   | 8:00 and 20:00  | Wed 20:00, then Thu and Fri at both hours                  |
 *  | Mon taken, Tue to Thu skipped | 20:00           | Fri, 20:00                                                 |
 *  | weekly: Mon taken             | Thursdays       | Thu of the next two weeks; this Thu is too soon after Mon  |
 *  | weekly: Mon missed            | 20:00           | this Mon, which is overdue, and the next two, 20:00        | */
function moveRow(entered: Course, stored: Stored, open: ReadonlySet<number>, last: LastDose, keepsDays: boolean) {
  const today = scheduledDatesHelper.getToday().getTime();
  const hours = followHours(entered, stored).map(({ old, time }) => {
    const doses = dueTimes({ ...stored, scheduledTimes: [old ?? stored.scheduledTimes![0]!] });
    // An added hour gets no days before today, because the patient can't have missed a dose at that hour.
    const days = doses.filter((dose) => open.has(dose) && (old || dose >= today)).map(startOfDay);
    return { isAdded: !old, time: new Date(time), days };
  });
  const row = [...new Set(hours.flatMap(({ days }) => days))].sort((one, other) => one - other);

  const now = calendar.now().getTime();
  const next = Math.min(...open);
  const start = startOfDay(asEntered(stored).scheduledTimes![0]!);
  /** true if the course starts on the earliest possible day, false if the patient has chosen a later day */
  const isMoved = firstPossible(stored, last) >= start;
  /** true if the days stay the same, with several doses a day before or after the change */
  const stands = keepsDays && leastTime(stored, entered) < 0;
  // Tries today again, because an earlier change may have left out today's dose as too soon.
  const first = Math.min(today, row[0] ?? today);
  const begin = stands ? (row[0] ?? today) : isMoved ? first : Math.max(first, start);
  /** day of the next dose if the patient lengthens a course after its last dose */
  const following = startOfDay(sameHour(new Date(last.planned))(intervalOf(entered.recurrence) / DAY));
  const date = new Date(row[0] ?? Math.max(begin, following));
  const doseOn = (day: number, time: Date) => firstDose(begin, onDay(date, time), entered.recurrence, day);

  const far = farFrom(last, stored, entered);
  // Uses `now` for a dose whose time has passed, because the patient would take such a dose at once.
  const isTooSoon = (dose: number) =>
    // The dose would come earlier than planned, and less than half a day after the last one was taken.
    (Math.max(dose, now) < next && dose < far.time) ||
    (Math.max(dose, now) < far.day && ![dose, last.planned].some((time) => row.includes(startOfDay(time))));
  const { time } = hours[0]!;
  let passed = 0;
  while (isTooSoon(doseOn(passed, time))) passed++;
  /** for each of `hours`: how many dates of the new schedule pass before its first dose */
  const places = hours.map(({ days }) => passed + row.filter((day) => day < Math.min(...days)).length);
  const answered = new Set(stored.pastTimes?.map(timeOf));
  // Keeps `places` if an hour was added, because the patient would otherwise be reminded of one dose too many.
  if (!hours.some(({ isAdded }) => isAdded))
    places.forEach((place, index) => {
      const dates = hours.map((hour) => doseOn(place, hour.time));
      if (!answered.has(dates[index]!)) return;
      // Swaps the first dates of two hours, because the patient isn't reminded of a dose at an answered time.
      const other = dates.findIndex((date, at) => places[at]! > place && date > last.planned && !answered.has(date));
      if (other >= 0) [places[index], places[other]] = [places[other]!, place];
    });
  const begins = hours.map((hour, index) => {
    // An added hour begins today, unless the patient has already taken or skipped a dose at a later hour today.
    const ofToday = firstDose(today, hour.time, entered.recurrence);
    if (hour.isAdded && isMoved && [ofToday, last.planned].every((time) => startOfDay(time) === today))
      return firstDose(today, hour.time, entered.recurrence, Number(ofToday < last.planned));
    return doseOn(places[index]!, hour.time);
  });
  // `left` counts the dates from `first` on, so it includes the `passed` ones.
  return { begins: begins.map(toIso).sort(), first: toIso(doseOn(0, time)), left: passed + row.length };
}

interface Moved {
  /** the patient's answers about doses, with the new times; an empty object if no time has changed */
  changed: Pick<Schedule, 'pastTimes'>;
  /** days on which all doses of the new schedule are skipped: midnight of each day, in milliseconds */
  days: readonly number[];
}

const unmoved: Moved = { changed: {}, days: [] };

/** Moves doses that were skipped in advance to their new times. Otherwise the patient would be asked for them again. */
function moveSkipped(entered: Course, stored: Schedule, open: ReadonlySet<number>): Moved {
  const { pastTimes = [] } = stored;
  const next = Math.min(...open);
  const skipped = pastTimes.filter((answer) => answer.isSkipped && timeOf(answer) > next);
  if (!skipped.length) return unmoved;

  const most = leastDays(stored, entered);
  const doses = datesNear(skipped.map(timeOf), most, entered, stored, open);
  const dates = doses.filter(({ isSkipped }) => isSkipped).map(({ date }) => date);
  const left = new Set(doses.filter(({ isSkipped }) => !isSkipped).map(({ date }) => startOfDay(date)));
  const days = [...new Set(dates.map(startOfDay))].filter((day) => !left.has(day));

  const answers = dates.map((date) => ({ isOnTime: true, isSkipped: true, assignedDate: toIso(date) }) as const);
  const known = new Set(pastTimes.map(({ assignedDate }) => assignedDate));
  if (answers.every(({ assignedDate }) => known.has(assignedDate))) return { changed: {}, days };
  const replaced = skipped.filter((answer) => dates.some((date) => daysBetween(timeOf(answer), date) <= most));
  const changed = pastTimes.filter((answer) => !replaced.includes(answer));
  changed.splice(pastTimes.indexOf(replaced[0]!), 0, ...answers);
  return { changed: { pastTimes: changed }, days };
}

/** Returns the doses of the new schedule. `isSkipped`: the patient has already skipped this dose at its old time. */
function datesNear(skipped: number[], most: number, entered: Course, stored: Schedule, open: ReadonlySet<number>) {
  const endBy = endOfCourse(new Date(Math.max(...skipped) + most * DAY)).toISOString();
  const recurrence = { ...entered.recurrence, rangeType: 2, endBy } as const;
  const openDays = new Set([...open].map(startOfDay));
  return followHours(entered, stored).flatMap(({ old, time }) => {
    const before = new Set(old ? dueTimes({ ...stored, scheduledTimes: [old] }) : []);
    // If the patient has skipped a whole day, the new schedule skips all hours of that day, even added ones.
    const own = skipped.filter((dose) => before.has(dose) || !openDays.has(startOfDay(dose)));
    const dates = dueTimes({ scheduledTimes: [time], recurrence });
    return dates.map((date) => ({ date, isSkipped: own.some((dose) => daysBetween(dose, date) <= most) }));
  });
}

interface LastDose {
  /** planned time of the last dose that was taken or skipped */
  planned: number;
  /** planned time of the last taken dose, or the real time if it was taken on a later day */
  taken: number;
}

/** Ignores answers about doses after `next`, the first open dose. */
function lastDose({ pastTimes = [], takenLate }: Stored, next: number): LastDose {
  const before = pastTimes.filter((answer) => timeOf(answer) < next);
  const taken = before.filter(({ isSkipped }) => !isSkipped).map(timeOf);
  return {
    planned: Math.max(0, ...before.map(timeOf)),
    taken: Math.max(takenLate ? Date.parse(takenLate) : 0, ...taken),
  };
}

/** Returns the earliest `time` and the earliest `day` for the next dose. A dose before either of them is too soon. */
function farFrom({ planned, taken }: LastDose, ...schedules: Schedule[]): { time: number; day: number } {
  const least = leastDays(...schedules);
  // With doses on consecutive days, a late one doesn't delay the next, because the patient would then miss a dose.
  const day = new Date(least < 1 ? planned : Math.max(planned, taken));
  return { time: taken + leastTime(...schedules), day: day.setHours(24 * Math.floor(least + 1), 0, 0, 0) };
}

/** Returns the earliest possible start of the stored schedule. If the real start is later, the patient chose it. */
function firstPossible(stored: Stored, last: LastDose): number {
  const { recurrence } = asEntered(stored) as Course;
  const { day, time } = farFrom(last, stored);
  const from = Math.max(day, time, startOfDay(stored.dateUpdated!));
  return firstDose(from, new Date(stored.scheduledTimes![0]!), recurrence);
}

/** Returns each hour (`time`) with the hour at which the same dose was planned before the change (`old`), if any. */
function followHours({ scheduledTimes = [] }: Schedule, stored: Schedule): { time: string; old?: string }[] {
  const inOrder = (list: readonly string[]) => [...list].sort((one, other) => byHour(new Date(one), new Date(other)));
  const before = inOrder(stored.scheduledTimes ?? []);
  const staying = new Map(before.map((time) => [hourOf(time), time]));
  const gone = before.filter((time) => !scheduledTimes.some((other) => hourOf(other) === hourOf(time)));
  return inOrder(scheduledTimes).map((time) => ({ time, old: staying.get(hourOf(time)) ?? gone.shift() }));
}

/** Maps the old time of each moved dose to its new time, in milliseconds. Each dose moves to the nearest new time. */
export function findMoved(before: Schedule, after: Schedule): Map<number, number> {
  // Looks further ahead than a week, because a dose skipped a week in advance may have moved to a later day.
  const until = new Date(calendar.now().getTime() + 8 * DAY);
  const [old, times] = [before, after].map((schedule) => dueTimes(schedule, until)) as [number[], number[]];
  const known = new Set(old);
  const settled = new Set([...times, ...(after.pastTimes ?? []).map(timeOf)]);
  const [most, least] = [leastDays(before, after), leastTime(before, after)];
  const added = times.filter((time) => !known.has(time));
  const pairs = old
    .filter((time) => !settled.has(time) && time > added[0]! - 8 * DAY)
    .flatMap((from) => added.map((to) => ({ from, to, days: daysBetween(from, to), distance: Math.abs(to - from) })))
    .filter(({ days, distance }) => days <= most || distance < least)
    .sort((one, other) => one.days - other.days || hoursBetween(one) - hoursBetween(other));
  const moved = new Map<number, number>();
  for (const { from, to } of pairs) if (!moved.has(from) && ![...moved.values()].includes(to)) moved.set(from, to);
  return moved;
}

/** Returns by how many milliseconds the time of day differs between two doses. */
const hoursBetween = ({ days, distance }: { days: number; distance: number }): number =>
  Math.abs(distance - days * DAY);

/** Returns half the shortest interval of the schedules, in days. */
const leastDays = (...schedules: Schedule[]): number =>
  Math.min(...schedules.map(({ recurrence }) => (isRecurring(recurrence) ? intervalOf(recurrence) : DAY) / DAY / 2));

/** Returns the least time between two doses, in milliseconds. With several doses a day, there is no limit. */
const leastTime = (...schedules: Schedule[]): number =>
  schedules.every(({ scheduledTimes }) => scheduledTimes?.length === 1) ? DAY / 2 : Number.NEGATIVE_INFINITY;

const hourOf = (time: string): string => new Date(time).toTimeString().slice(0, 8);
const hoursOf = ({ scheduledTimes = [] }: Schedule): string => String(scheduledTimes.map(hourOf).sort());
const daysOf = ({ recurrence }: Schedule): string => {
  const { dailyType, days, patternType, weeklyDays } = recurrence as TreatmentRecurrence;
  return String([patternType, dailyType, days, weeklyDays]);
};

const timeOf = ({ assignedDate }: TreatmentPastTime): number => Date.parse(assignedDate);
const toIso = (time: number): string => new Date(time).toISOString();
const startOfDay = (time: string | number): number => new Date(time).setHours(0, 0, 0, 0);
const daysBetween = (one: number, other: number): number =>
  Math.abs(Math.round((startOfDay(one) - startOfDay(other)) / DAY));
