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

/** Returns the schedule to store after the patient has changed it. Doses that the patient has already marked as taken
 *  or skipped aren't planned a second time. `isNew`: true if the patient has changed the start date. */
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
    // A new schedule normally begins only when half the interval between two doses has passed since the last dose, so
    // that the patient doesn't take two doses too soon after each other. If the item was taken on single dates before,
    // it had no such interval, and the new schedule can begin at `start`.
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
    // Keeps the end date that was entered in three cases: the days and the end date are unchanged, the old and the new
    // end are both before today, or the patient is ending the course now. `withDose` would move the end date so that
    // the course has at least one more dose. The patient could then be reminded of a dose after the date that was
    // entered.
    const stands = (keepsDays && end === before) || Math.max(end, before) < today || isStopped;
    return { recurrence: stands ? recurrence : withDose(recurrence, begins), scheduledTimes: begins, ...changed };
  }
  const count = recurrence.endAfter - (isNew ? 0 : countDays(known) - left);
  const rest = { ...recurrence, endAfter: count + days.length + 1 };
  const dates = dueTimes({ scheduledTimes: [first], recurrence: rest });
  const tooMuch = dates.filter((time) => !days.includes(startOfDay(time)))[count]!;
  const end = dates.filter((time) => time < tooMuch).at(-1);
  // A course can be stored as a number of days from its start, such as 10. A change of the hours gives it a new start,
  // so the 10 days would begin again. That is why an end date is stored instead.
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
  // Leaves out doses that were missed too long ago. Otherwise the patient might take a missed dose and the next one
  // shortly after each other. The limit is half the interval between two doses, rounded down to whole days: for a daily
  // tablet, only missed doses of today are kept, and for a weekly one also those of the last three days.
  const since = sameHour(new Date(today))(-Math.floor(leastDays(stored, entered)));
  const planned = dueTimes(stored);
  const answers = findAnswers(planned, stored);
  return new Set(planned.filter((time, index) => time >= since && !answers[index]));
}

/** Moves the remaining doses of a course to their new dates. The next dose is on the first day of the new schedule that
 *  isn't too soon after the last dose. After a daily dose, the rest of the day and the next 12 hours are too soon.
 *  After a weekly dose, the next three days are too soon.
 *
 *  Examples of changes on Wednesday at noon. The daily course was planned from Monday to Friday at 8:00, the weekly one
 *  for this Monday and the next two.
 *
 *  | taken            | changed to     | doses that are left                                       |
 *  | ---------------- | -------------- | --------------------------------------------------------- |
 *  | Mon Tue Wed      | 20:00          | Thu Fri, 20:00                                            |
 *  | Mon Tue          | 20:00          | Wed Thu Fri, 20:00                                        |
 *  | Mon Tue Wed      | 8:00 and 20:00 | Wed 20:00, then Thu and Fri at both hours                 |
 *  | weekly: Mon      | Thursdays      | Thu of the next two weeks; this Thu is too soon after Mon |
 *  | weekly: none yet | 20:00          | this Mon, which is overdue, and the next two, 20:00       | */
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
  /** True if the stored schedule begins as early as possible. The changed one may then begin today. False if the
   *  patient has chosen a later first day, which must be kept. */
  const isMoved = firstPossible(stored, last) >= start;
  /** True if the next dose stays on its planned day. That is the case if the patient changes only the hours, and the
   *  medicine is taken several times a day before or after the change. For such a medicine, there is no least time
   *  between two doses, and `leastTime` returns a number below 0. */
  const stands = keepsDays && leastTime(stored, entered) < 0;
  // Earliest day on which the changed course may begin: the day of the next dose (`row[0]`) if that day is past,
  // otherwise today. Today counts even if the next dose is planned for later. The patient may have changed the hours
  // before, and today's dose may have been dropped then as too soon after the last one. With the new hours, it may be
  // possible again.
  const first = Math.min(today, row[0] ?? today);
  const begin = stands ? (row[0] ?? today) : isMoved ? first : Math.max(first, start);
  /** If the patient makes a course longer that has already ended, the next dose is due at the earliest one interval
   *  after the last answered dose. This is the beginning of that day. */
  const following = startOfDay(sameHour(new Date(last.planned))(intervalOf(entered.recurrence) / DAY));
  const date = new Date(row[0] ?? Math.max(begin, following));
  const doseOn = (day: number, time: Date) => firstDose(begin, onDay(date, time), entered.recurrence, day);

  const far = farFrom(last, stored, entered);
  // Uses `now` for a dose whose time has passed, because the patient would take such a dose at once.
  const isTooSoon = (dose: number) =>
    // A dose is too soon in two cases. First: less than half a day has passed since the patient last took a dose
    // (`far.time` is the end of this half day). This doesn't matter from the time of the next planned dose (`next`) on,
    // because the old schedule has a dose then as well.
    (Math.max(dose, now) < next && dose < far.time) ||
    // Second: the dose would come before the first day that is far enough from the last dose (`far.day`). This doesn't
    // matter if the old schedule has an unanswered dose on the same day, or on the day for which the last dose was
    // planned. The new dose then only replaces that one, so the patient doesn't take more than before.
    (Math.max(dose, now) < far.day && ![dose, last.planned].some((time) => row.includes(startOfDay(time))));
  const { time } = hours[0]!;
  let passed = 0;
  while (isTooSoon(doseOn(passed, time))) passed++;
  /** For each time of day in `hours`: how many dates of the new schedule pass before the first dose at this time. So 0
   *  means that the first dose is on the schedule's first date. Dates pass without a dose if they are too soon after
   *  the last dose, or if only doses at other times are left for them. */
  const places = hours.map(({ days }) => passed + row.filter((day) => day < Math.min(...days)).length);
  const answered = new Set(stored.pastTimes?.map(timeOf));
  // The code below can let two hours exchange their first dates, so that the treatment keeps its number of doses. It
  // doesn't do so if the patient has added an hour. The first date of an added hour is set separately, further below.
  // So only the other hour would move, to an earlier date, and the patient would be reminded of one dose too many.
  if (!hours.some(({ isAdded }) => isAdded))
    places.forEach((place, index) => {
      const dates = hours.map((hour) => doseOn(place, hour.time));
      // Goes on only if the patient has already answered the dose with which this hour would begin. The patient would
      // get no reminder of that dose, and the treatment would have one dose too few.
      if (!answered.has(dates[index]!)) return;
      // So this hour exchanges its first date with an hour that begins later. On the earlier date, the dose of that
      // other hour must still be unanswered, and come after the last answered dose.
      const other = dates.findIndex((date, at) => places[at]! > place && date > last.planned && !answered.has(date));
      if (other >= 0) [places[index], places[other]] = [places[other]!, place];
    });
  const begins = hours.map((hour, index) => {
    // An added hour has a rule of its own if the last answered dose was planned for today, today is a day of the new
    // schedule, and the patient hasn't chosen a later start. If the hour is later than that dose, it begins today,
    // otherwise on the next day of the schedule.
    const ofToday = firstDose(today, hour.time, entered.recurrence);
    if (hour.isAdded && isMoved && [ofToday, last.planned].every((time) => startOfDay(time) === today))
      return firstDose(today, hour.time, entered.recurrence, Number(ofToday < last.planned));
    return doseOn(places[index]!, hour.time);
  });
  // `first` is the first date of the new schedule. This date and some after it can be too soon after the last dose, so
  // that they have no dose: `passed` is the number of these dates. `left` counts all dates from `first` to the end, so
  // it is the sum of the dates without a dose and those with one (`row`).
  return { begins: begins.map(toIso).sort(), first: toIso(doseOn(0, time)), left: passed + row.length };
}

interface Moved {
  /** the patient's answers about doses, with the new times; an empty object if no time has changed */
  changed: Pick<Schedule, 'pastTimes'>;
  /** days on which all doses of the new schedule are skipped: midnight of each day, in milliseconds */
  days: readonly number[];
}

const unmoved: Moved = { changed: {}, days: [] };

/** The patient may have skipped doses before they were due. If the hours or days of the schedule change, this function
 *  moves these answers to the new times of the doses. Otherwise the patient would be asked about the same doses
 *  again. */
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

/** Returns the doses of the new schedule until `most` days after the last skipped dose. `isSkipped` is true if the
 *  patient has skipped the matching dose of the old schedule, or all doses of that day. The new schedule may fall on
 *  other days, so a dose matches an old one that is up to `most` days earlier or later. */
function datesNear(skipped: number[], most: number, entered: Course, stored: Schedule, open: ReadonlySet<number>) {
  const endBy = endOfCourse(new Date(Math.max(...skipped) + most * DAY)).toISOString();
  const recurrence = { ...entered.recurrence, rangeType: 2, endBy } as const;
  const openDays = new Set([...open].map(startOfDay));
  return followHours(entered, stored).flatMap(({ old, time }) => {
    const before = new Set(old ? dueTimes({ ...stored, scheduledTimes: [old] }) : []);
    // Finds the skipped doses that decide about the doses at `time`. These are the skipped doses at the old hour
    // (`old`), so that they stay skipped when the hour is kept or moved. If the patient has skipped all doses of a day
    // (one that isn't in `openDays`), these count as well, so that the dose at a newly added hour is also skipped on
    // that day.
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

/** Returns two limits for the next dose: `time` is the earliest time, and `day` is the start of the earliest day. An
 *  earlier dose would be too soon after the last one. `moveRow` allows it only in place of a dose of the old
 *  schedule. */
function farFrom({ planned, taken }: LastDose, ...schedules: Schedule[]): { time: number; day: number } {
  /** half the number of days between two doses; below 1 if there are doses on days that follow each other */
  const least = leastDays(...schedules);
  // The earliest day of the next dose is counted from the day on which the last dose was taken, or from its planned day
  // if that is later. But if there are doses on days that follow each other, only the planned day counts. Without this
  // rule, a dose that was planned for Monday evening but taken after midnight would count as Tuesday's, and the patient
  // would miss the dose on Tuesday.
  const day = new Date(least < 1 ? planned : Math.max(planned, taken));
  return { time: taken + leastTime(...schedules), day: day.setHours(24 * Math.floor(least + 1), 0, 0, 0) };
}

/** Returns the time at which the stored schedule would begin if the patient hadn't chosen a later start. Doses before
 *  the day on which the item was last changed don't count, and neither do doses too soon after the last dose. */
function firstPossible(stored: Stored, last: LastDose): number {
  const { recurrence } = asEntered(stored) as Course;
  const { day, time } = farFrom(last, stored);
  const from = Math.max(day, time, startOfDay(stored.dateUpdated!));
  return firstDose(from, new Date(stored.scheduledTimes![0]!), recurrence);
}

/** Returns each hour of the new schedule (`time`) with the hour of the stored schedule that it replaces (`old`). */
function followHours({ scheduledTimes = [] }: Schedule, stored: Schedule): { time: string; old?: string }[] {
  const inOrder = (list: readonly string[]) => [...list].sort((one, other) => byHour(new Date(one), new Date(other)));
  const before = inOrder(stored.scheduledTimes ?? []);
  const staying = new Map(before.map((time) => [hourOf(time), time]));
  const gone = before.filter((time) => !scheduledTimes.some((other) => hourOf(other) === hourOf(time)));
  // An hour that was already in the stored schedule replaces itself. The other new hours replace the removed hours in
  // the order of the day: the first new one replaces the first removed one, and so on. `old` is missing if no removed
  // hour is left.
  return inOrder(scheduledTimes).map((time) => ({ time, old: staying.get(hourOf(time)) ?? gone.shift() }));
}

/** Finds the doses that a change of the schedule has moved. Maps the old time of each to its new time, in milliseconds.
 *  A dose moves to the nearest new time. */
export function findMoved(before: Schedule, after: Schedule): Map<number, number> {
  // Patients can skip a dose up to 7 days before it is due. A change of the schedule then moves the dose by less than 8
  // days, so its new time is less than 15 days from now. `dueTimes` itself looks 7 days further than the date that it
  // gets, so only 8 days are added here.
  const until = new Date(calendar.now().getTime() + 8 * DAY);
  const [old, times] = [before, after].map((schedule) => dueTimes(schedule, until)) as [number[], number[]];
  const known = new Set(old);
  const settled = new Set([...times, ...(after.pastTimes ?? []).map(timeOf)]);
  const [most, least] = [leastDays(before, after), leastTime(before, after)];
  const added = times.filter((time) => !known.has(time));
  const pairs = old
    .filter((time) => !settled.has(time) && time > added[0]! - 8 * DAY)
    .flatMap((from) => added.map((to) => ({ from, to, days: daysBetween(from, to), distance: Math.abs(to - from) })))
    // Keeps only the pairs whose old and new time are near each other. An old dose without such a new time was removed
    // and not moved, so it won't be in `moved`.
    .filter(({ days, distance }) => days <= most || distance < least)
    .sort((one, other) => one.days - other.days || hoursBetween(one) - hoursBetween(other));
  const moved = new Map<number, number>();
  for (const { from, to } of pairs) if (!moved.has(from) && ![...moved.values()].includes(to)) moved.set(from, to);
  return moved;
}

/** Returns by how many milliseconds the times of day of two doses differ. `distance` is the time between the doses in
 *  milliseconds, and `days` is the number of calendar days between them. */
const hoursBetween = ({ days, distance }: { days: number; distance: number }): number =>
  Math.abs(distance - days * DAY);

/** Returns half the shortest interval of the schedules, in days. An old and a new dose that are at most this many days
 *  apart count as the same dose at a changed time. */
const leastDays = (...schedules: Schedule[]): number =>
  Math.min(...schedules.map(({ recurrence }) => (isRecurring(recurrence) ? intervalOf(recurrence) : DAY) / DAY / 2));

/** Returns the time in milliseconds that must at least pass between the last dose before a change and the first dose
 *  after it, so that the patient doesn't take them shortly after each other. This is half a day if each schedule has
 *  one dose a day. If one of them has several doses a day, there is no limit, and the function returns minus
 *  infinity. */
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
