import { calendar, scheduledDatesHelper } from '../../localization';
import type { TreatmentPastTime, TreatmentRecurrence } from '../model/treatment';
import { asEntered, endOfCourse, onDay } from './as-entered';
import { findAnswers } from './open-doses';
import { countDays, dueTimes, firstDose, intervalOf } from './recurrence';
import { isRecurring, type Schedule } from './schedule';
import { byHour } from './schedule-text';

const DAY = 86_400_000;

type Dates = Pick<Schedule, 'recurrence' | 'scheduledTimes'>;
type Course = { recurrence: TreatmentRecurrence; scheduledTimes: string[] };

/** **Changing hours or days changes neither how many days a course has nor how far apart two doses must be.** It is a row of days:
 *  what was taken or skipped stays so, and the days that are left come in their order on the new dates, at the new hours. A date
 *  that would come too soon is passed over, and the row ends later.
 *
 *  `entered` is what the form says, and `stored` what the service has by now. `isNew`: with another start. */
export function goOn(entered: Schedule, stored: Schedule, isNew: boolean): Dates {
  const { recurrence, scheduledTimes = [] } = entered;
  if (!isRecurring(recurrence)) return { recurrence, scheduledTimes };
  const known = asEntered(stored);
  const today = scheduledDatesHelper.getToday().getTime();
  const start = Math.max(today, startOfDay(scheduledTimes[0]!));
  if (!isRecurring(known.recurrence) || (isNew && latestOf(stored) < start)) {
    const begins = scheduledTimes.map((time) => firstDose(start, new Date(time), recurrence));
    return { recurrence, scheduledTimes: begins.map(toIso).sort() };
  }

  const keepsDays = !isNew && daysOf(known) === daysOf(entered);
  /** Nothing but the end is another one, and it isn't over. */
  const isSame = keepsDays && hoursOf(known) === hoursOf(entered) && dueTimes(stored).at(-1)! >= today;
  const { begins, first, left } = isSame
    ? { begins: stored.scheduledTimes!, first: stored.scheduledTimes![0]!, left: countDays(stored) }
    : moveRow({ recurrence, scheduledTimes }, stored, today, keepsDays);
  if (recurrence.rangeType === 2) return { recurrence, scheduledTimes: begins };
  const past = isNew ? 0 : countDays(known) - left;
  const rest = { ...recurrence, endAfter: recurrence.endAfter - past };
  const last = dueTimes({ scheduledTimes: [first], recurrence: rest }).at(-1);
  const endBy = endOfCourse(new Date(last ?? Date.parse(first) - DAY)).toISOString();
  return { recurrence: { ...recurrence, rangeType: 2, endBy }, scheduledTimes: begins };
}

/** The days that are left, on their new dates: with which dose each hour begins, the first date, and how many there are up to the
 *  last, with those that are passed over. Nobody is asked again for days that are over. */
function moveRow(entered: Course, stored: Schedule, today: number, keepsDays: boolean) {
  const planned = dueTimes(stored);
  const answers = findAnswers(planned, stored);
  const open = new Set(planned.filter((time, index) => time >= today && !answers[index]));
  const hours = followHours(entered, stored).map(({ old, time }) => {
    const doses = dueTimes({ ...stored, scheduledTimes: [old ?? stored.scheduledTimes![0]!] });
    return { isAdded: !old, time: new Date(time), days: doses.filter((dose) => open.has(dose)).map(startOfDay) };
  });
  const row = [...new Set(hours.flatMap(({ days }) => days))].sort((one, other) => one - other);

  const start = startOfDay(asEntered(stored).scheduledTimes![0]!);
  const latest = latestOf(stored);
  // One that was moved has begun, though its next dose may be a week and a half after the last.
  const from = start - latest < 14 * DAY ? today : Math.max(today, start);
  // A day that was left out, because it came too soon, may be due again at another hour.
  const isLeftOut = Math.min(...open) - latest < DAY + leastTime(stored, entered);
  const begin = keepsDays && !isLeftOut ? (row[0] ?? today) : from;
  const doseOn = (day: number, time: Date) =>
    firstDose(begin, onDay(new Date(row[0] ?? begin), time), entered.recurrence, day);

  // A day that stands, or of which something is left, may be as near as it was.
  const isTooSoon = (dose: number) =>
    dose - latestOf(stored, false) < leastTime(stored, entered) ||
    (![dose, latest].some((time) => row.includes(startOfDay(time))) &&
      daysBetween(dose, latest) <= leastDays(stored, entered));
  const { time } = hours[0]!;
  let passed = 0;
  while (isTooSoon(doseOn(passed, time))) passed++;
  const begins = hours.map((hour) => {
    // An hour that is added is meant for the same day, too, unless a later one is over.
    const ofToday = firstDose(today, hour.time, entered.recurrence);
    if (hour.isAdded && daysBetween(ofToday, latest) === 0)
      return firstDose(today, hour.time, entered.recurrence, Number(ofToday < latest));
    const [firstDay = Number.POSITIVE_INFINITY] = hour.days;
    return doseOn(passed + row.filter((day) => day < firstDay).length, hour.time);
  });
  return { begins: begins.map(toIso).sort(), first: toIso(doseOn(0, time)), left: passed + row.length };
}

/** the last dose that was taken, or also skipped */
const latestOf = ({ pastTimes = [] }: Schedule, orSkipped = true): number =>
  Math.max(...pastTimes.filter(({ isSkipped }) => orSkipped || !isSkipped).map(timeOf));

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
  const [old, times] = [before, after].map((schedule) => dueTimes(schedule, calendar.now())) as [number[], number[]];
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
