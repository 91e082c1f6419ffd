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

/** `takenLate`: when the last dose was taken, if that was on a later day. A new one has nothing of all this. */
type Stored = Schedule & Partial<Pick<TreatmentItem, 'dateUpdated'>> & { takenLate?: IsoDate };
type Course = { recurrence: TreatmentRecurrence; scheduledTimes: string[] };

/** **Changing hours or days changes neither how many days a course has nor how far apart two doses must be.** It is a row of days:
 *  what was taken or skipped stays so, and the days that are left come in their order on the new dates, at the new hours. A date
 *  that would come too soon is passed over, and the row ends later.
 *
 *  `entered` is what the form says, and `stored` what the service has by now. `isNew`: with another start. */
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
    // Single dates don't tell how far apart two doses must be.
    const from = isRecurring(known.recurrence) ? Math.max(start, far.day, far.time) : start;
    const begins = scheduledTimes.map((time) => toIso(firstDose(from, new Date(time), recurrence))).sort();
    return {
      recurrence: withDose(recurrence, begins),
      scheduledTimes: begins,
      ...moveSkipped({ recurrence, scheduledTimes: begins }, stored, open).changed,
    };
  }

  const keepsDays = !isNew && daysOf(known) === daysOf(entered);
  /** Nothing but the end is another one, and it isn't over. */
  const isSame = keepsDays && hoursOf(known) === hoursOf(entered) && dueTimes(stored).at(-1)! >= today;
  const { begins, first, left } = isSame
    ? { begins: stored.scheduledTimes!, first: stored.scheduledTimes![0]!, left: countDays(stored) }
    : moveRow({ recurrence, scheduledTimes }, stored, open, last, keepsDays);
  const { changed, days } = isSame ? unmoved : moveSkipped({ recurrence, scheduledTimes: begins }, stored, open);
  if (recurrence.rangeType === 2) {
    const [end, before] = [recurrence, known.recurrence].map(({ endBy }) => Date.parse(endBy)) as [number, number];
    // Other hours alone make a course no longer. One that is over stays so, and one that was begun may end today.
    const isStopped = end < before && startOfDay(end) <= today && stored.pastTimes?.length;
    const stands = (keepsDays && end === before) || Math.max(end, before) < today || isStopped;
    return { recurrence: stands ? recurrence : withDose(recurrence, begins), scheduledTimes: begins, ...changed };
  }
  const count = recurrence.endAfter - (isNew ? 0 : countDays(known) - left);
  const rest = { ...recurrence, endAfter: count + days.length + 1 };
  const dates = dueTimes({ scheduledTimes: [first], recurrence: rest });
  const tooMuch = dates.filter((time) => !days.includes(startOfDay(time)))[count]!;
  const end = dates.filter((time) => time < tooMuch).at(-1);
  const endBy = endOfCourse(new Date(end ?? Date.parse(first) - DAY)).toISOString();
  return { recurrence: { ...recurrence, rangeType: 2, endBy }, scheduledTimes: begins, ...changed };
}

/** With an end before its first dose a medicine would look planned, and nobody would ever be reminded: it ends with that day. */
function withDose(recurrence: TreatmentRecurrence, begins: readonly string[]): TreatmentRecurrence {
  const first = Math.min(...begins.map((time) => firstDose(Date.parse(time), new Date(time), recurrence)));
  // Written so that an unreadable date, which ends nothing, stays.
  if (recurrence.rangeType !== 2 || !(Date.parse(recurrence.endBy) < first)) return recurrence;
  return { ...recurrence, endBy: endOfDay(new Date(first)).toISOString() };
}

/** What nobody has answered yet: today's and later ones, and what was missed less than half the time between two ago. Nobody takes
 *  yesterday's tablet as well, but this week's dose. */
function openFrom(today: number, stored: Schedule, entered: Schedule): ReadonlySet<number> {
  const since = sameHour(new Date(today))(-Math.floor(leastDays(stored, entered)));
  const planned = dueTimes(stored);
  const answers = findAnswers(planned, stored);
  return new Set(planned.filter((time, index) => time >= since && !answers[index]));
}

/** The days that are left, on their new dates: with which dose each hour begins, the first date, and how many there are up to the
 *  last, with those that are passed over.
 *
 *  Five times, each day at 8:00 from Monday on, and changed on Wednesday at noon:
 *
 *  | taken                         | changed to      | what is left                                                      |
 *  | ----------------------------- | --------------- | ----------------------------------------------------------------- |
 *  | Mon Tue Wed                   | 20:00           | Thu Fri, 20:00                                                    |
 *  | Mon Tue                       | 20:00           | Wed Thu Fri, 20:00                                                |
 *  | Mon Tue Wed                   | every other day | Thu Sat                                                           |
 *  | Mon Tue Wed                   | 8:00 and 20:00  | Wed 20:00, then Thu and Fri, both hours                           |
 *  | the first of three Mondays    | Thursdays       | Thu of next week, and the one after: this week’s comes too soon   |
 *  | one of two Mondays, not this  | 20:00           | Mon of this week, 20:00: it is overdue                            |
 *  | Mon; Tue Wed Thu were skipped | 20:00           | Fri, 20:00                                                        | */
function moveRow(entered: Course, stored: Stored, open: ReadonlySet<number>, last: LastDose, keepsDays: boolean) {
  const today = scheduledDatesHelper.getToday().getTime();
  const hours = followHours(entered, stored).map(({ old, time }) => {
    const doses = dueTimes({ ...stored, scheduledTimes: [old ?? stored.scheduledTimes![0]!] });
    // An hour that is added was never missed.
    const days = doses.filter((dose) => open.has(dose) && (old || dose >= today)).map(startOfDay);
    return { isAdded: !old, time: new Date(time), days };
  });
  const row = [...new Set(hours.flatMap(({ days }) => days))].sort((one, other) => one - other);

  const now = calendar.now().getTime();
  const next = Math.min(...open);
  const start = startOfDay(asEntered(stored).scheduledTimes![0]!);
  const isMoved = firstPossible(stored, last) >= start;
  // The days of several hours stand. The only one may go back to a day that was left out, because it came too soon.
  const stands = keepsDays && leastTime(stored, entered) < 0;
  const first = Math.min(today, row[0] ?? today);
  const begin = stands ? (row[0] ?? today) : isMoved ? first : Math.max(first, start);
  // With nothing left, what is added goes on in the old rhythm, unless its next dose is over.
  const following = startOfDay(sameHour(new Date(last.planned))(intervalOf(entered.recurrence) / DAY));
  const date = new Date(row[0] ?? Math.max(begin, following));
  const doseOn = (day: number, time: Date) => firstDose(begin, onDay(date, time), entered.recurrence, day);

  const far = farFrom(last, stored, entered);
  // What is overdue stays so. A day that stands, or of which something is left, may be as near as it was.
  const isTooSoon = (dose: number) =>
    (Math.max(dose, now) < next && dose < far.time) ||
    (Math.max(dose, now) < far.day && ![dose, last.planned].some((time) => row.includes(startOfDay(time))));
  const { time } = hours[0]!;
  let passed = 0;
  while (isTooSoon(doseOn(passed, time))) passed++;
  /** on which of these dates each hour begins */
  const places = hours.map(({ days }) => passed + row.filter((day) => day < Math.min(...days)).length);
  const answered = new Set(stored.pastTimes?.map(timeOf));
  // After a slip with the hours, a tablet that is left could come when another one was taken, and pass for that: it changes
  // places with a later one. Beside an hour that is added, or at one before the last answer, that would be a tablet too many.
  if (!hours.some(({ isAdded }) => isAdded))
    places.forEach((place, index) => {
      const dates = hours.map((hour) => doseOn(place, hour.time));
      if (!answered.has(dates[index]!)) return;
      const other = dates.findIndex((date, at) => places[at]! > place && date > last.planned && !answered.has(date));
      if (other >= 0) [places[index], places[other]] = [places[other]!, place];
    });
  const begins = hours.map((hour, index) => {
    // An hour that is added is meant for the same day, too, unless a later one is over.
    const ofToday = firstDose(today, hour.time, entered.recurrence);
    if (hour.isAdded && isMoved && [ofToday, last.planned].every((time) => startOfDay(time) === today))
      return firstDose(today, hour.time, entered.recurrence, Number(ofToday < last.planned));
    return doseOn(places[index]!, hour.time);
  });
  return { begins: begins.map(toIso).sort(), first: toIso(doseOn(0, time)), left: passed + row.length };
}

interface Moved {
  /** only if it becomes another list */
  changed: Pick<Schedule, 'pastTimes'>;
  /** on which nothing is left */
  days: readonly number[];
}

const unmoved: Moved = { changed: {}, days: [] };

/** **What was skipped behind an open dose stays so, too.** The row has no gaps: these answers go with their hours, to each date that is
 *  the same day. */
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

/** All new dates until the last that was skipped, and which of them are such a day. */
function datesNear(skipped: number[], most: number, entered: Course, stored: Schedule, open: ReadonlySet<number>) {
  const endBy = endOfCourse(new Date(Math.max(...skipped) + most * DAY)).toISOString();
  const recurrence = { ...entered.recurrence, rangeType: 2, endBy } as const;
  const openDays = new Set([...open].map(startOfDay));
  return followHours(entered, stored).flatMap(({ old, time }) => {
    const before = new Set(old ? dueTimes({ ...stored, scheduledTimes: [old] }) : []);
    // On a day on which nothing is left, each hour is skipped, also one that is added.
    const own = skipped.filter((dose) => before.has(dose) || !openDays.has(startOfDay(dose)));
    const dates = dueTimes({ scheduledTimes: [time], recurrence });
    return dates.map((date) => ({ date, isSkipped: own.some((dose) => daysBetween(dose, date) <= most) }));
  });
}

interface LastDose {
  /** taken or skipped */
  planned: number;
  taken: number;
}

/** The last one before the next that is open. */
function lastDose({ pastTimes = [], takenLate }: Stored, next: number): LastDose {
  const before = pastTimes.filter((answer) => timeOf(answer) < next);
  const taken = before.filter(({ isSkipped }) => !isSkipped).map(timeOf);
  return {
    planned: Math.max(0, ...before.map(timeOf)),
    taken: Math.max(takenLate ? Date.parse(takenLate) : 0, ...taken),
  };
}

/** The hour and the day from which on a dose is far enough from the last one. */
function farFrom({ planned, taken }: LastDose, ...schedules: Schedule[]): { time: number; day: number } {
  const least = leastDays(...schedules);
  // Of a medicine for each day, only the hour tells whether today's comes too soon.
  const day = new Date(least < 1 ? planned : Math.max(planned, taken));
  return { time: taken + leastTime(...schedules), day: day.setHours(24 * Math.floor(least + 1), 0, 0, 0) };
}

/** With which dose a schedule could begin when it was changed last. One that begins later does so because somebody wants it. */
function firstPossible(stored: Stored, last: LastDose): number {
  const { recurrence } = asEntered(stored) as Course;
  const { day, time } = farFrom(last, stored);
  const from = Math.max(day, time, startOfDay(stored.dateUpdated!));
  return firstDose(from, new Date(stored.scheduledTimes![0]!), recurrence);
}

/** Each hour with the one that it was: itself, or the next of those that are gone. */
function followHours({ scheduledTimes = [] }: Schedule, stored: Schedule): { time: string; old?: string }[] {
  const inOrder = (list: readonly string[]) => [...list].sort((one, other) => byHour(new Date(one), new Date(other)));
  const before = inOrder(stored.scheduledTimes ?? []);
  const staying = new Map(before.map((time) => [hourOf(time), time]));
  const gone = before.filter((time) => !scheduledTimes.some((other) => hourOf(other) === hourOf(time)));
  return inOrder(scheduledTimes).map((time) => ({ time, old: staying.get(hourOf(time)) ?? gone.shift() }));
}

/** Where the doses are whose hours or days were changed, in milliseconds: each is now the nearest new one. */
export function findMoved(before: Schedule, after: Schedule): Map<number, number> {
  // What was skipped a week ahead may come later by now.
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

/** by the clock, whatever the days */
const hoursBetween = ({ days, distance }: { days: number; distance: number }): number =>
  Math.abs(distance - days * DAY);

/** Days of a course that are no further apart are the same day, which was moved: half the time between two. */
const leastDays = (...schedules: Schedule[]): number =>
  Math.min(...schedules.map(({ recurrence }) => (isRecurring(recurrence) ? intervalOf(recurrence) : DAY) / DAY / 2));

/** Nobody takes the only dose of a day twice within half a day. */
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
