import { calendar, scheduledDatesHelper } from '../../localization';
import type { TreatmentRecurrence } from '../model/treatment';
import { asEntered, endOfCourse } from './as-entered';
import { findAnswers } from './open-doses';
import { countDays, dueTimes, firstDose, intervalOf } from './recurrence';
import { isRecurring, type Schedule } from './schedule';
import { byHour } from './schedule-text';

const DAY = 86_400_000;
/** more than can be entered */
const ENDLESS = 1200;

type Dates = Pick<Schedule, 'recurrence' | 'scheduledTimes'>;

/** **Changing hours or days changes neither how many days a course has nor how far apart two doses must be.** What was taken or
 *  skipped before counts, and as many doses come as were left. One that would come too soon is left out, and made up at the end.
 *
 *  `entered` is what the form says, and `stored` what the service has by now. `isNew`: with another start. Nobody is asked again
 *  for days that are over. */
export function goOn(entered: Schedule, stored: Schedule, isNew: boolean): Dates {
  const { recurrence, scheduledTimes = [] } = entered;
  if (!isRecurring(recurrence)) return { recurrence, scheduledTimes };
  const known = asEntered(stored);
  const before = isRecurring(known.recurrence) && !isNew ? known.recurrence : undefined;
  const today = scheduledDatesHelper.getToday().getTime();
  const planned = dueTimes(stored);
  const answers = findAnswers(planned, stored);
  const given = new Map(stored.pastTimes?.map(({ assignedDate, isSkipped }) => [Date.parse(assignedDate), isSkipped]));
  const answered = new Set([...given.keys(), ...planned.filter((_, index) => answers[index])]);

  const isOnSameDays = before && daysOf(before) === daysOf(recurrence);
  const isAtSameHours = String(hoursOf(known)) === String(hoursOf(entered));
  /** Nothing but the end is another one, and it isn't over. */
  const keepsHours = isOnSameDays && isAtSameHours && planned.at(-1)! >= today;
  const isLeft = (time: number) => keepsHours || (time >= today && !answered.has(time));
  const hours = followHours(entered, stored).map(({ old, time }) => {
    const left = (old ? dueTimes({ ...stored, scheduledTimes: [old] }) : planned).filter(isLeft);
    return { old, time, left };
  });

  const latest = Math.max(...answered);
  const latestTaken = Math.max(...[...given].map(([time, isSkipped]) => (isSkipped ? 0 : time)));
  const [days, least] = [leastDays(stored, entered), leastTime(stored, entered)];
  // A day on which something was taken has begun, whenever the next dose comes.
  const start =
    before && daysBetween(latest, today) === 0 ? today : startOfDay((before ? known : entered).scheduledTimes![0]!);
  const begins = hours.map(({ left, old, time }) => {
    if (keepsHours) return Date.parse(old!);
    const isTooSoon = (dose: number) => {
      if (given.has(dose) || left.includes(dose)) return false;
      const distance = daysBetween(dose, latest);
      const isMoved = left.some((other) => daysBetween(dose, other) <= distance);
      // An hour that is added is meant for the same day, too.
      return (distance < days && !isMoved && !(distance === 0 && !old)) || Math.abs(dose - latestTaken) < least;
    };
    const from = Math.max(today, start, old && isOnSameDays ? startOfDay(old) : 0);
    let dose = firstDose(from, new Date(time), recurrence);
    while (isTooSoon(dose)) dose = firstDose(dose + 1, new Date(dose), recurrence);
    return dose;
  });
  const next = { scheduledTimes: begins.map(toIso).sort(), recurrence };
  if (!before || recurrence.rangeType === 2) return next;

  // An hour that is added or removed changes no number of days.
  const both = hours.flatMap(({ old }, index) => (old ? toIso(begins[index]!) : []));
  const more = recurrence.endAfter - (before.rangeType === 1 ? before.endAfter : countDays(stored));
  const left = hours.flatMap((hour) => (hour.old ? hour.left : [])).length + more * both.length;
  const doses = dueTimes({ scheduledTimes: both, recurrence: { ...recurrence, endAfter: ENDLESS } }).filter(isLeft);
  const last = new Date(doses[left - 1] ?? (doses[0] ?? today) - DAY);
  return { ...next, recurrence: { ...recurrence, rangeType: 2, endBy: endOfCourse(last).toISOString() } };
}

/** Each hour with the one that it was: itself, or the next of those that are gone. */
function followHours({ scheduledTimes = [] }: Schedule, stored: Schedule): { time: string; old?: string }[] {
  const inOrder = (list: readonly string[]) => [...list].sort((one, other) => byHour(new Date(one), new Date(other)));
  const before = isRecurring(stored.recurrence) ? inOrder(stored.scheduledTimes ?? []) : [];
  const staying = new Map(before.map((time) => [hourOf(time), time]));
  const gone = before.filter((time) => !scheduledTimes.some((other) => hourOf(other) === hourOf(time)));
  return inOrder(scheduledTimes).map((time) => ({ time, old: staying.get(hourOf(time)) ?? gone.shift() }));
}

/** Where the doses are whose hours or days were changed, in milliseconds: each is now the nearest new one. */
export function findMoved(before: Schedule, after: Schedule): Map<number, number> {
  const [old, times] = [before, after].map((schedule) => dueTimes(schedule, calendar.now())) as [number[], number[]];
  const [known, kept] = [new Set(old), new Set(times)];
  const [most, least] = [leastDays(before, after), leastTime(before, after)];
  const added = times.filter((time) => !known.has(time));
  const pairs = old
    .filter((time) => !kept.has(time) && time > added[0]! - 8 * DAY)
    .flatMap((from) => added.map((to) => ({ from, to, days: daysBetween(from, to), distance: Math.abs(to - from) })))
    .filter(({ days, distance }) => days < most || distance < least)
    .sort((one, other) => one.days - other.days || hoursBetween(one) - hoursBetween(other));
  const moved = new Map<number, number>();
  const taken = new Set<number>();
  for (const { from, to } of pairs) {
    if (moved.has(from) || taken.has(to)) continue;
    moved.set(from, to);
    taken.add(to);
  }
  return moved;
}

/** by the clock, whatever the days */
const hoursBetween = ({ days, distance }: { days: number; distance: number }): number =>
  Math.abs(distance - days * DAY);

/** Days of a course that are nearer to each other are the same day, which was moved: half the time between two. */
const leastDays = (...schedules: Schedule[]): number =>
  Math.min(...schedules.map(({ recurrence }) => (isRecurring(recurrence) ? intervalOf(recurrence) : DAY) / DAY / 2));

/** Nobody takes the only dose of a day twice within half a day. */
const leastTime = (...schedules: Schedule[]): number =>
  schedules.every(({ recurrence, scheduledTimes }) => isRecurring(recurrence) && scheduledTimes?.length === 1)
    ? DAY / 2
    : 0;

const daysOf = ({ dailyType, days, patternType, weeklyDays }: TreatmentRecurrence): string =>
  String(patternType === 1 ? [dailyType, days] : ['weekly', ...weeklyDays]);

const hourOf = (time: string): string => new Date(time).toTimeString().slice(0, 8);
const hoursOf = ({ scheduledTimes = [] }: Schedule): string[] => scheduledTimes.map(hourOf).sort();

const toIso = (time: number): string => new Date(time).toISOString();
const startOfDay = (time: string): number => new Date(time).setHours(0, 0, 0, 0);
const dayOf = (time: number): number => Math.floor((time - new Date(time).getTimezoneOffset() * 60_000) / DAY);
const daysBetween = (one: number, other: number): number => Math.abs(dayOf(one) - dayOf(other));
