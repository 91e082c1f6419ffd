import { calendar, scheduledDatesHelper } from '../../localization';
import type { TreatmentRecurrence } from '../model/treatment';
import { findAnswers } from './open-doses';
import { dueTimes, firstDose, intervalOf, lastDate } from './recurrence';
import { isRecurring, type Schedule } from './schedule';
import { endOfDay } from './schedule-place';

const DAY = 86_400_000;

/** Where the doses are whose hours were changed, in milliseconds: each is now the nearest new one of its day. */
export function findMoved(before: Schedule, after: Schedule): Map<number, number> {
  const [old, times] = [before, after].map((schedule) => dueTimes(schedule, calendar.now())) as [number[], number[]];
  const [known, kept] = [new Set(old), new Set(times)];
  const reach = Math.min(leastBetween(before), leastBetween(after));
  const added = times.filter((time) => !known.has(time));
  const pairs = old
    .filter((time) => !kept.has(time) && time > added[0]! - Math.max(DAY, reach))
    .flatMap((from) => added.map((to) => ({ from, to, distance: Math.abs(to - from), isOfDay: isSameDay(from, to) })))
    .filter(({ distance, isOfDay }) => isOfDay || distance < reach)
    .sort((one, other) => Number(other.isOfDay) - Number(one.isOfDay) || one.distance - other.distance);
  const moved = new Map<number, number>();
  const taken = new Set<number>();
  for (const { from, to } of pairs) {
    if (moved.has(from) || taken.has(to)) continue;
    moved.set(from, to);
    taken.add(to);
  }
  return moved;
}

/** A changed schedule as it is to be stored. Nobody is asked for what nobody could have answered:
 *  - If the change would bring doses of days that are over, it holds from today. How often is left stays.
 *  - An hour begins with its next dose if that of today was answered before the change. */
export function goOn(changed: Schedule, stored: Schedule): Pick<Schedule, 'recurrence' | 'scheduledTimes'> {
  const next = holdFromToday(changed, stored);
  const { recurrence, scheduledTimes = [] } = next;
  if (!isRecurring(recurrence)) return { recurrence, scheduledTimes };
  const before = dueTimes(stored, calendar.now());
  const answers = findAnswers(before, stored);
  const moved = findMoved(stored, next);
  const answered = new Set(before.flatMap((time, index) => (answers[index] ? (moved.get(time) ?? time) : [])));
  const given = new Map(stored.pastTimes?.map((answer) => [Date.parse(answer.assignedDate), answer]));
  // Nobody is to take a second tablet because it was moved, such as to the week day of another country.
  const latest = Math.max(...[...given].map(([time, { isSkipped }]) => (isSkipped ? 0 : time)));
  const least = Math.min(leastBetween(stored), leastBetween(next));
  const isTooSoon = (time: number) => Math.abs(time - latest) < least && !before.includes(time);
  const isOver = (time: number) => !given.has(time) && (answered.has(time) || isTooSoon(time));
  const begins = scheduledTimes.map((time) => {
    let begin = Date.parse(time);
    while (isOver(begin)) begin = firstDose(begin + 1, new Date(begin), recurrence);
    return new Date(begin).toISOString();
  });
  if (String(begins) === String(scheduledTimes)) return { recurrence, scheduledTimes };
  // The end stays the same for all hours.
  const last = recurrence.rangeType === 1 && lastDate(new Date(scheduledTimes[0]!), recurrence);
  return { scheduledTimes: begins.sort(), recurrence: last ? endOn(last, recurrence) : recurrence };
}

function holdFromToday(changed: Schedule, stored: Schedule): Schedule {
  const { recurrence, scheduledTimes = [] } = changed;
  if (!isRecurring(recurrence)) return changed;
  const today = scheduledDatesHelper.getToday().getTime();
  const known = timesSoFar(stored);
  const isSame = String(scheduledTimes) === String(stored.scheduledTimes);
  const brings = timesSoFar(changed).some((time, index) => time !== known[index]);
  const hasBegun = scheduledTimes.some((time) => Date.parse(time) < today);
  const isNew = hasBegun && (brings || !isSame);
  // Each hour begins with a dose: an answer to it tells on which days of the week the schedule is meant.
  const times = scheduledTimes.map((time) => firstDose(isNew ? today : 0, new Date(time), recurrence));
  return {
    scheduledTimes: times.map((time) => new Date(time).toISOString()).sort(),
    recurrence: isNew ? withoutPast(recurrence, daysSoFar(stored)) : recurrence,
  };
}

function withoutPast(recurrence: TreatmentRecurrence, past: number): TreatmentRecurrence {
  if (recurrence.rangeType !== 1) return recurrence;
  if (recurrence.endAfter <= past) return endOn(scheduledDatesHelper.getYesterday(), recurrence);
  return { ...recurrence, endAfter: recurrence.endAfter - past };
}

/** before today */
function timesSoFar(schedule: Schedule): number[] {
  const today = scheduledDatesHelper.getToday();
  return dueTimes(schedule, today).filter((time) => time < today.getTime());
}

/** On how many days it was to be taken before today. */
export const daysSoFar = (schedule: Schedule): number =>
  timesSoFar({ ...schedule, scheduledTimes: schedule.scheduledTimes?.slice(0, 1) }).length;

const isSameDay = (one: number, other: number): boolean =>
  scheduledDatesHelper.areDatesInSameDay(new Date(one), new Date(other));

/** The only dose of a day, or of a week, isn't a new one while it is moved by less than half the time between two. */
const leastBetween = ({ recurrence, scheduledTimes = [] }: Schedule): number =>
  isRecurring(recurrence) && scheduledTimes.length === 1 ? intervalOf(recurrence) / 2 : 0;

const endOn = (last: Date, recurrence: TreatmentRecurrence): TreatmentRecurrence => ({
  ...recurrence,
  rangeType: 2,
  endBy: endOfDay(last).toISOString(),
});
