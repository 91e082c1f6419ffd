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
  // Stores an end date in place of the number of days, because 10 days would begin again with every change.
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
  // Leaves out doses that were missed more than half an interval ago: for a daily tablet those from before today, for a
  // weekly one those from more than three days ago. Otherwise the patient might take a missed dose and the next one
  // shortly after each other.
  const since = sameHour(new Date(today))(-Math.floor(leastDays(stored, entered)));
  const planned = dueTimes(stored);
  const answers = findAnswers(planned, stored);
  return new Set(planned.filter((time, index) => time >= since && !answers[index]));
}

/** Moves the remaining days of a course to their new dates. The next dose is on the first day of the new schedule that
 *  isn't too soon after the last dose. After a daily dose, the rest of the day and the next 12 hours are too soon.
 *  After a weekly dose, the next three days are. If the patient changes the interval, the shorter one counts. An hour
 *  that the patient adds can begin on the day of the last dose.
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
  /** True if the next dose stays on its planned day. That is the case if the patient changes only the hours and not the
   *  days, and there are several doses a day before or after the change. `leastTime` is negative only with several
   *  doses a day. */
  const stands = keepsDays && leastTime(stored, entered) < 0;
  // The changed course may begin today, even if its next dose was planned for a later day. An earlier change of the
  // hours may have left out today's dose because it came too soon after the last one, and with the new hours it may be
  // possible again.
  const first = Math.min(today, row[0] ?? today);
  const begin = stands ? (row[0] ?? today) : isMoved ? first : Math.max(first, start);
  /** earliest day of the next dose if the patient lengthens a course after its last dose */
  const following = startOfDay(sameHour(new Date(last.planned))(intervalOf(entered.recurrence) / DAY));
  const date = new Date(row[0] ?? Math.max(begin, following));
  const doseOn = (day: number, time: Date) => firstDose(begin, onDay(date, time), entered.recurrence, day);

  const far = farFrom(last, stored, entered);
  // Uses `now` for a dose whose time has passed, because the patient would take such a dose at once.
  const isTooSoon = (dose: number) =>
    // A dose is too soon in two cases. First: it would come before the next planned dose, and less than half a day
    // after the last one was taken (`far.time`).
    (Math.max(dose, now) < next && dose < far.time) ||
    // Second: it would come before the first day that is far enough from the last dose (`far.day`). That doesn't matter
    // if the old schedule has an open dose on the same day, or on the day of the last dose.
    (Math.max(dose, now) < far.day && ![dose, last.planned].some((time) => row.includes(startOfDay(time))));
  const { time } = hours[0]!;
  let passed = 0;
  while (isTooSoon(doseOn(passed, time))) passed++;
  /** For each hour in `hours`: the number of dates at the start of the new schedule that have no dose at this hour
   *  yet. */
  const places = hours.map(({ days }) => passed + row.filter((day) => day < Math.min(...days)).length);
  const answered = new Set(stored.pastTimes?.map(timeOf));
  // If the patient has added an hour, the places aren't swapped below. The added hour has no dose in the old schedule,
  // so a swap would move another hour to an earlier date than planned. The patient would then be reminded of one dose
  // too many.
  if (!hours.some(({ isAdded }) => isAdded))
    places.forEach((place, index) => {
      const dates = hours.map((hour) => doseOn(place, hour.time));
      if (!answered.has(dates[index]!)) return;
      // The patient has already answered the dose at this hour's first date. So there would be no reminder for it, and
      // the treatment would have one dose too few. This hour therefore begins at the later date of another hour, and
      // that hour begins at this one's earlier date, where its dose has no answer yet.
      const other = dates.findIndex((date, at) => places[at]! > place && date > last.planned && !answered.has(date));
      if (other >= 0) [places[index], places[other]] = [places[other]!, place];
    });
  const begins = hours.map((hour, index) => {
    // An added hour begins today if it is later than the last answered dose, and on the next day of the schedule if it
    // is earlier. That applies only if this dose was planned for today, and if the patient hasn't chosen a later start.
    // In all other cases, `places` says when the added hour begins.
    const ofToday = firstDose(today, hour.time, entered.recurrence);
    if (hour.isAdded && isMoved && [ofToday, last.planned].every((time) => startOfDay(time) === today))
      return firstDose(today, hour.time, entered.recurrence, Number(ofToday < last.planned));
    return doseOn(places[index]!, hour.time);
  });
  // `first` is the first date of the new schedule, even if that date is too soon for a dose. `left` is the number of
  // dates from there to the end, so the dates that are too soon (`passed`) are added to the remaining ones.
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
 *  patient has skipped the matching dose of the old schedule. The two can be up to `most` days apart, because the new
 *  schedule may fall on other days. */
function datesNear(skipped: number[], most: number, entered: Course, stored: Schedule, open: ReadonlySet<number>) {
  const endBy = endOfCourse(new Date(Math.max(...skipped) + most * DAY)).toISOString();
  const recurrence = { ...entered.recurrence, rangeType: 2, endBy } as const;
  const openDays = new Set([...open].map(startOfDay));
  return followHours(entered, stored).flatMap(({ old, time }) => {
    const before = new Set(old ? dueTimes({ ...stored, scheduledTimes: [old] }) : []);
    // A dose that the patient skipped stays skipped if its hour is kept or moved. If the patient skipped all doses of a
    // day, the doses at newly added hours are skipped on that day, too.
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

/** Returns the earliest `time` and `day` for the next dose. A dose before either of them is usually too soon. */
function farFrom({ planned, taken }: LastDose, ...schedules: Schedule[]): { time: number; day: number } {
  const least = leastDays(...schedules);
  // The earliest day of the next dose is normally counted from the day on which the last dose was taken, if that was
  // later than planned. If the schedule has doses on days that follow each other (`least < 1`), it is counted from the
  // planned day. Otherwise, a dose taken after midnight would move the next one by a day, and the patient would miss a
  // dose.
  const day = new Date(least < 1 ? planned : Math.max(planned, taken));
  return { time: taken + leastTime(...schedules), day: day.setHours(24 * Math.floor(least + 1), 0, 0, 0) };
}

/** Returns the earliest time at which the stored schedule could start: not before the day on which the item was last
 *  changed, and not too soon after the last dose. */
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

/** Finds the doses that a change of the schedule has moved. Maps the old time of each to its new time, in milliseconds.
 *  A dose moves to the nearest new time. */
export function findMoved(before: Schedule, after: Schedule): Map<number, number> {
  // Patients can skip a dose up to a week before it is due. If the schedule then changes, that dose may move to a later
  // day, which is more than a week from now. So this looks 15 days ahead: 8 days here, and `dueTimes` adds a week.
  const until = new Date(calendar.now().getTime() + 8 * DAY);
  const [old, times] = [before, after].map((schedule) => dueTimes(schedule, until)) as [number[], number[]];
  const known = new Set(old);
  const settled = new Set([...times, ...(after.pastTimes ?? []).map(timeOf)]);
  const [most, least] = [leastDays(before, after), leastTime(before, after)];
  const added = times.filter((time) => !known.has(time));
  const pairs = old
    .filter((time) => !settled.has(time) && time > added[0]! - 8 * DAY)
    .flatMap((from) => added.map((to) => ({ from, to, days: daysBetween(from, to), distance: Math.abs(to - from) })))
    // If no new time is near enough, the dose isn't in the map, because it was removed rather than moved.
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

/** Returns how many milliseconds must at least lie between the last dose before a change and the first dose after it:
 *  half a day if each schedule has one dose a day. If one of them has several doses a day, there is no limit. */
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
