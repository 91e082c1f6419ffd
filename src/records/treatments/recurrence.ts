import { parseDate } from '../../localization';
import type { IsoDate } from '../../shell/requests/wire-types';
import type { TreatmentItem, TreatmentPastTime, TreatmentRecurrence } from '../model/treatment';

/** A dose that nobody has answered yet. */
export interface ReminderTodo {
  /** exact to the millisecond: the answer names this instant */
  date: Date;
}

/** How far ahead to-dos are known. */
const DAYS_AHEAD = 7;

export const isRecurring = (recurrence: TreatmentItem['recurrence']): recurrence is TreatmentRecurrence =>
  Boolean(recurrence?.patternType);

/** Years of answers are looked through with each new one. */
const instants = new WeakMap<TreatmentPastTime, number>();

/** The dose that an answer is for, in milliseconds. */
export function instantOf(time: TreatmentPastTime): number {
  const known = instants.get(time) ?? Number(parseDate(time.assignedDate));
  instants.set(time, known);
  return known;
}

/** What is due until a week from now and has no answer yet, in no order. */
export function calculate(
  scheduledTimes: readonly IsoDate[],
  recurrence: TreatmentItem['recurrence'],
  pastTimes: readonly TreatmentPastTime[] = [],
  now = new Date(),
): ReminderTodo[] {
  return withoutAnswer(dueDates(scheduledTimes, recurrence, now), recurrence, pastTimes).map((date) => ({ date }));
}

/** Every dose until a week from now, in no order. Works on local time, as the patient does: across a change of the clock the
 *  hour of a dose stays. */
export function dueDates(
  scheduledTimes: readonly IsoDate[],
  recurrence: TreatmentItem['recurrence'],
  now: Date,
): Date[] {
  const horizon = stepDays(now, DAYS_AHEAD).getTime();
  const times = scheduledTimes.map((time) => parseDate(time)!);
  if (!isRecurring(recurrence)) return times.filter((date) => date.getTime() <= horizon);
  return times.flatMap((first) => occurrences(first, recurrence, horizon));
}

export function withoutAnswer(
  dates: readonly Date[],
  recurrence: TreatmentItem['recurrence'],
  pastTimes: readonly TreatmentPastTime[],
): Date[] {
  const answers = pastTimes.map(instantOf);
  if (isRecurring(recurrence)) return dates.filter(useUp(answers));
  const answered = new Set(answers);
  return dates.filter((date) => !answered.has(date.getTime()));
}

/** A schedule that has begun and gets other hours or days goes on from today: nobody could have taken anything at the new
 *  hours before. `past` is how often it was due until then, at each time of day. */
export function continueFrom(
  today: Date,
  first: Date,
  recurrence: TreatmentRecurrence,
): { startDate: Date; past: number } {
  let past = 0;
  for (let index = 0; ; index++) {
    const date = candidate(first, recurrence, index);
    if (!(date < today)) return { startDate: date, past };
    if (isDue(date, recurrence)) past++;
  }
}

/** Of one time of day. */
function occurrences(first: Date, recurrence: TreatmentRecurrence, horizon: number): Date[] {
  const { endAfter, endBy, rangeType } = recurrence;
  const last = rangeType === 2 ? Number(parseDate(endBy)) || horizon : horizon;
  const most = rangeType === 1 ? endAfter : Number.POSITIVE_INFINITY;
  const dates: Date[] = [];
  if (rangeType !== 1 && rangeType !== 2) return dates;
  for (let index = 0; dates.length < most; index++) {
    const date = candidate(first, recurrence, index);
    // Written so that an unreadable date ends it, too.
    if (!(date.getTime() <= Math.min(last, horizon))) break;
    if (isDue(date, recurrence)) dates.push(date);
  }
  return dates;
}

/** Counted from the first one each time, so that an hour which the clock skips on one day is back on the next. */
function candidate(first: Date, { dailyType, days, patternType }: TreatmentRecurrence, index: number): Date {
  const step = patternType === 1 && dailyType === 1 ? Math.max(1, Math.floor(days) || 1) : 1;
  return stepDays(first, index * step);
}

function isDue(date: Date, { dailyType, patternType, weeklyDays }: TreatmentRecurrence): boolean {
  const day = date.getDay();
  if (patternType === 2) return weeklyDays.includes(day);
  const isWeekday = day !== 0 && day !== 6;
  return patternType === 1 && (dailyType === 1 || (dailyType === 2 && isWeekday));
}

function stepDays(date: Date, days: number): Date {
  const moved = new Date(date);
  moved.setDate(date.getDate() + days);
  return moved;
}

/** One answer counts for one dose: two at the same minute need two. */
function useUp(answers: number[]): (date: Date) => boolean {
  const left = new Map<number, number>();
  for (const instant of answers) left.set(instant, (left.get(instant) ?? 0) + 1);
  return (date) => {
    const count = left.get(date.getTime()) ?? 0;
    left.set(date.getTime(), count - 1);
    return count <= 0;
  };
}
