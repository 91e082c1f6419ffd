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

/** Schedule of an item as the service has stored it. `takenLate`: time at which the last dose was taken, if that was
 *  after its planned day. For a new item, all fields may be missing, including those of `Schedule`. */
type Stored = Schedule & Partial<Pick<TreatmentItem, 'dateUpdated'>> & { takenLate?: IsoDate };
type Course = { recurrence: TreatmentRecurrence; scheduledTimes: string[] };

/** Returns the schedule to store after the patient has changed hours, days, start or end. **Answered doses stay
 *  answered. The remaining days of the course move to the new dates and hours.** A new date that comes too soon after
 *  the last dose is left out. If a course has a fixed number of days, it keeps this number, so it may end later.
 *
 *  `entered`: schedule from the form. `stored`: item as the service has it now. `isNew`: whether the patient has
 *  changed the start date. */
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
    // The patient can end a course today. But if no dose was taken or skipped yet, the course keeps its first dose.
    const isStopped = end < before && startOfDay(end) <= today && stored.pastTimes?.length;
    // Keeps the entered end if only the hours were changed, if the course is over, or if the patient ends it today. In
    // these cases `withDose` could make the course longer.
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

/** Moves an end date that lies before the first dose to the day of that dose. Otherwise the medicine would look
 *  planned, but the patient would never be reminded. */
function withDose(recurrence: TreatmentRecurrence, begins: readonly string[]): TreatmentRecurrence {
  const first = Math.min(...begins.map((time) => firstDose(Date.parse(time), new Date(time), recurrence)));
  // The comparison is negated on purpose. If the end date can't be read (NaN), the recurrence stays as it is.
  if (recurrence.rangeType !== 2 || !(Date.parse(recurrence.endBy) < first)) return recurrence;
  return { ...recurrence, endBy: endOfDay(new Date(first)).toISOString() };
}

/** Returns the times of doses that have no answer. Doses from today on are included. Earlier ones are included if they
 *  were missed at most half an interval ago (`leastDays`). So a weekly dose can be made up a few days later, but
 *  yesterday's daily tablet isn't taken in addition to today's. */
function openFrom(today: number, stored: Schedule, entered: Schedule): ReadonlySet<number> {
  const since = sameHour(new Date(today))(-Math.floor(leastDays(stored, entered)));
  const planned = dueTimes(stored);
  const answers = findAnswers(planned, stored);
  return new Set(planned.filter((time, index) => time >= since && !answers[index]));
}

/** Moves the remaining days of a course to their new dates. Returns the first dose of each hour (`begins`), the first
 *  new date (`first`), and the number of new dates (`left`). A new date that comes too soon after the last dose gets no
 *  dose, but `first` and `left` include it. In the example with Thursdays, `first` is this week's Thursday, and `left`
 *  is 3.
 *
 *  Examples: a course of five days at 8:00 has begun on Monday and is changed on Wednesday at noon. In the weekly
 *  examples, the doses were planned for Mondays.
 *
 *  | answered                      | changed to      | doses that are left                                 |
 *  | ----------------------------- | --------------- | --------------------------------------------------- |
 *  | Mon Tue Wed                   | 20:00           | Thu Fri, 20:00                                      |
 *  | Mon Tue                       | 20:00           | Wed Thu Fri, 20:00                                  |
 *  | Mon Tue Wed                   | every other day | Thu Sat                                             |
 *  | Mon Tue Wed                   | 8:00 and 20:00  | Wed 20:00, then Thu and Fri at both hours           |
 *  | Mon taken, Tue to Thu skipped | 20:00           | Fri, 20:00                                          |
 *  | weekly: first of three taken  | Thursdays       | Thu of the next two weeks: this week's is too soon  |
 *  | weekly: this Monday's missed  | 20:00           | this Mon, 20:00: it is overdue                      | */
function moveRow(entered: Course, stored: Stored, open: ReadonlySet<number>, last: LastDose, keepsDays: boolean) {
  const today = scheduledDatesHelper.getToday().getTime();
  const hours = followHours(entered, stored).map(({ old, time }) => {
    const doses = dueTimes({ ...stored, scheduledTimes: [old ?? stored.scheduledTimes![0]!] });
    // An added hour had no doses before today, so it has no missed days.
    const days = doses.filter((dose) => open.has(dose) && (old || dose >= today)).map(startOfDay);
    return { isAdded: !old, time: new Date(time), days };
  });
  const row = [...new Set(hours.flatMap(({ days }) => days))].sort((one, other) => one - other);

  const now = calendar.now().getTime();
  const next = Math.min(...open);
  const start = startOfDay(asEntered(stored).scheduledTimes![0]!);
  /** false if the patient has chosen a later start date */
  const isMoved = firstPossible(stored, last) >= start;
  // With several doses a day, `leastTime` is negative. If the days are unchanged as well, the next day with a dose
  // stays the same. With one dose a day, the course may go back to a day that an earlier change has left out, because
  // its dose would have come too soon after the last one.
  const stands = keepsDays && leastTime(stored, entered) < 0;
  const first = Math.min(today, row[0] ?? today);
  const begin = stands ? (row[0] ?? today) : isMoved ? first : Math.max(first, start);
  // If no open dose is left, but the patient has added days to the course, the first added day is one interval after
  // the last dose. It can't be before `begin`.
  const following = startOfDay(sameHour(new Date(last.planned))(intervalOf(entered.recurrence) / DAY));
  const date = new Date(row[0] ?? Math.max(begin, following));
  const doseOn = (day: number, time: Date) => firstDose(begin, onDay(date, time), entered.recurrence, day);

  const far = farFrom(last, stored, entered);
  // Returns whether a dose at a new time comes too soon after the last dose. There are two such cases:
  // 1. The new time is earlier than the next open dose was planned, and less than half a day after the last dose was
  //    taken. With several doses a day, this case doesn't occur, because `far.time` is negative infinity.
  // 2. The day of the dose is too near to the day of the last dose. There are two exceptions: the old schedule has an
  //    open dose on the same day as the new dose, or another open dose on the day of the last dose.
  // If the new time has already passed, the patient would take the dose now. So in this case, the present time (`now`)
  // is compared with `next` and `far.day`. But `far.time` is always compared with the new time itself.
  const isTooSoon = (dose: number) =>
    (Math.max(dose, now) < next && dose < far.time) ||
    (Math.max(dose, now) < far.day && ![dose, last.planned].some((time) => row.includes(startOfDay(time))));
  const { time } = hours[0]!;
  let passed = 0;
  while (isTooSoon(doseOn(passed, time))) passed++;
  /** for each hour in `hours`, the number of the new date with the first dose at this hour, counted from 0 */
  const places = hours.map(({ days }) => passed + row.filter((day) => day < Math.min(...days)).length);
  const answered = new Set(stored.pastTimes?.map(timeOf));
  // If the patient corrects a mistaken change of hours, an open dose could move to a time that has an answer already.
  // The dose would then count as answered. So two hours exchange their first dates: the hour of this dose, and an hour
  // that begins later.
  // Example: today's dose at 8:00 was taken, and the open dose at 20:00 moves to 8:00. The hour 21:00 begins tomorrow.
  // After the exchange, 21:00 begins today, and 8:00 begins tomorrow.
  // There is no exchange if an hour was added, or if the other hour would then begin before the last answered dose.
  // Otherwise the patient would be asked for one dose too many.
  if (!hours.some(({ isAdded }) => isAdded))
    places.forEach((place, index) => {
      const dates = hours.map((hour) => doseOn(place, hour.time));
      if (!answered.has(dates[index]!)) return;
      const other = dates.findIndex((date, at) => places[at]! > place && date > last.planned && !answered.has(date));
      if (other >= 0) [places[index], places[other]] = [places[other]!, place];
    });
  const begins = hours.map((hour, index) => {
    // An added hour begins today if the new schedule has doses today, and one of today's doses was answered already.
    // But if the answered dose was planned after the added hour, it is too late for this hour today. The hour then
    // begins on the next day with a dose.
    const ofToday = firstDose(today, hour.time, entered.recurrence);
    if (hour.isAdded && isMoved && [ofToday, last.planned].every((time) => startOfDay(time) === today))
      return firstDose(today, hour.time, entered.recurrence, Number(ofToday < last.planned));
    return doseOn(places[index]!, hour.time);
  });
  return { begins: begins.map(toIso).sort(), first: toIso(doseOn(0, time)), left: passed + row.length };
}

interface Moved {
  /** the patient's answers about doses, with the new times; an empty object if no time has changed */
  changed: Pick<Schedule, 'pastTimes'>;
  /** days on which all doses of the new schedule are skipped: midnight of each day, in milliseconds */
  days: readonly number[];
}

const unmoved: Moved = { changed: {}, days: [] };

/** Changes the times in answers about skipped doses if these doses have new times. **Otherwise the patient would be
 *  asked for them again.** Concerns only doses that were skipped in advance, while an earlier dose is still open. */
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

/** Returns all doses of the new schedule until `most` days after the last skipped dose. `isSkipped`: whether a dose of
 *  the same hour was skipped at most `most` days before or after the new dose. If the hour was changed, doses of the
 *  old hour count. */
function datesNear(skipped: number[], most: number, entered: Course, stored: Schedule, open: ReadonlySet<number>) {
  const endBy = endOfCourse(new Date(Math.max(...skipped) + most * DAY)).toISOString();
  const recurrence = { ...entered.recurrence, rangeType: 2, endBy } as const;
  const openDays = new Set([...open].map(startOfDay));
  return followHours(entered, stored).flatMap(({ old, time }) => {
    const before = new Set(old ? dueTimes({ ...stored, scheduledTimes: [old] }) : []);
    // On a day without open doses, the patient has nothing left to take. So its skipped doses count for all new hours,
    // including an added one.
    const own = skipped.filter((dose) => before.has(dose) || !openDays.has(startOfDay(dose)));
    const dates = dueTimes({ scheduledTimes: [time], recurrence });
    return dates.map((date) => ({ date, isSkipped: own.some((dose) => daysBetween(dose, date) <= most) }));
  });
}

interface LastDose {
  /** planned time of the last dose that was taken or skipped */
  planned: number;
  taken: number;
}

/** Returns the planned time of the last answered dose (`planned`), and the time at which the last dose was taken
 *  (`taken`). A dose counts as taken at its planned time, unless it was taken on a later day. Each is 0 if there is no
 *  such dose. `next`: time of the first open dose. Answers about later doses are ignored. */
function lastDose({ pastTimes = [], takenLate }: Stored, next: number): LastDose {
  const before = pastTimes.filter((answer) => timeOf(answer) < next);
  const taken = before.filter(({ isSkipped }) => !isSkipped).map(timeOf);
  return {
    planned: Math.max(0, ...before.map(timeOf)),
    taken: Math.max(takenLate ? Date.parse(takenLate) : 0, ...taken),
  };
}

/** Returns two limits, in milliseconds. If the next dose is before one of them, it comes too soon after the last dose.
 *  `time` keeps enough hours between the two doses. `day` is a midnight, and keeps enough days between them. */
function farFrom({ planned, taken }: LastDose, ...schedules: Schedule[]): { time: number; day: number } {
  const least = leastDays(...schedules);
  // `least` is below 1 if doses are due on consecutive days. If such a dose was taken a day late, the dose of the later
  // day is still due, so the distance is counted from the planned day. With longer intervals, a late dose delays the
  // next one.
  const day = new Date(least < 1 ? planned : Math.max(planned, taken));
  return { time: taken + leastTime(...schedules), day: day.setHours(24 * Math.floor(least + 1), 0, 0, 0) };
}

/** Returns the earliest possible first dose of the stored schedule: not before the day on which the item was last
 *  changed, and not too soon after the `last` dose. The caller compares this time with the real start of the schedule:
 *  if the real start is on a later day, the patient has chosen it. */
function firstPossible(stored: Stored, last: LastDose): number {
  const { recurrence } = asEntered(stored) as Course;
  const { day, time } = farFrom(last, stored);
  const from = Math.max(day, time, startOfDay(stored.dateUpdated!));
  return firstDose(from, new Date(stored.scheduledTimes![0]!), recurrence);
}

/** Pairs each new hour with the old one that it replaces: the same hour, or else the next hour that was removed from
 *  the schedule. An added hour has no `old`. */
function followHours({ scheduledTimes = [] }: Schedule, stored: Schedule): { time: string; old?: string }[] {
  const inOrder = (list: readonly string[]) => [...list].sort((one, other) => byHour(new Date(one), new Date(other)));
  const before = inOrder(stored.scheduledTimes ?? []);
  const staying = new Map(before.map((time) => [hourOf(time), time]));
  const gone = before.filter((time) => !scheduledTimes.some((other) => hourOf(other) === hourOf(time)));
  return inOrder(scheduledTimes).map((time) => ({ time, old: staying.get(hourOf(time)) ?? gone.shift() }));
}

/** Maps the old time of each moved dose to its new time, in milliseconds. Each dose moves to the nearest new time. */
export function findMoved(before: Schedule, after: Schedule): Map<number, number> {
  // `dueTimes` returns the doses until a week after `until`. The patient can skip a dose a week in advance, and this
  // dose may have moved to an even later date. So `until` is 8 days from now.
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

/** Returns the difference in the time of day, in milliseconds, between two doses that are `days` days and `distance`
 *  milliseconds apart. */
const hoursBetween = ({ days, distance }: { days: number; distance: number }): number =>
  Math.abs(distance - days * DAY);

/** Returns half the shortest interval of the schedules, in days. If an old and a new date are no further apart than
 *  this, they belong to the same dose, which was moved. */
const leastDays = (...schedules: Schedule[]): number =>
  Math.min(...schedules.map(({ recurrence }) => (isRecurring(recurrence) ? intervalOf(recurrence) : DAY) / DAY / 2));

/** Returns the shortest time allowed between two doses, in milliseconds: half a day if there is one dose a day. With
 *  several doses a day there is no limit, so the result is negative infinity. */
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
