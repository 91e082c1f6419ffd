import { parseDate } from '../../localization';
import type { TreatmentRecurrence } from '../model/treatment';
import { isDue, isRecurring, type Schedule } from './schedule';
import { clockAhead } from './schedule-place';

/** How far ahead doses are known. */
const DAYS_AHEAD = 7;

/** Every dose until a week from now, the earliest first. Works on local time, as the patient does: across a change of the
 *  clock the hour of a dose stays. */
export function dueDates(item: Schedule, now: Date): Date[] {
  const { recurrence, scheduledTimes = [] } = item;
  const horizon = stepDays(now, DAYS_AHEAD).getTime();
  const times = scheduledTimes.map((time) => parseDate(time)!).sort(byTime);
  if (!isRecurring(recurrence)) return times.filter((date) => date.getTime() <= horizon);
  const ahead = clockAhead(item);
  return times.flatMap((first) => occurrences(first, recurrence, horizon, ahead)).sort(byTime);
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

/** The first day after that of a date on which a schedule may go on. */
export const nextDate = (date: Date, recurrence: TreatmentRecurrence): Date => candidate(date, recurrence, 1);

/** Of a schedule that ends after a number of times. */
export const lastDate = (first: Date, recurrence: TreatmentRecurrence): Date | undefined =>
  occurrences(first, recurrence, Number.POSITIVE_INFINITY, 0).at(-1);

/** Of one time of day. */
function occurrences(first: Date, recurrence: TreatmentRecurrence, horizon: number, ahead: number): Date[] {
  const { endAfter, endBy, patternType, rangeType, weeklyDays } = recurrence;
  const last = rangeType === 2 ? Number(parseDate(endBy)) || horizon : horizon;
  const most = rangeType === 1 ? endAfter : Number.POSITIVE_INFINITY;
  const dates: Date[] = [];
  if ((rangeType !== 1 && rangeType !== 2) || (patternType === 2 && !weeklyDays.length)) return dates;
  for (let index = 0; dates.length < most; index++) {
    const date = candidate(first, recurrence, index);
    // Written so that an unreadable date ends it, too.
    if (!(date.getTime() <= Math.min(last, horizon))) break;
    if (isDue(date, recurrence, ahead)) dates.push(date);
  }
  return dates;
}

/** Counted from the first one each time, so that an hour which the clock skips on one day is back on the next. */
function candidate(first: Date, { dailyType, days, patternType }: TreatmentRecurrence, index: number): Date {
  const step = patternType === 1 && dailyType === 1 ? Math.max(1, Math.floor(days) || 1) : 1;
  return stepDays(first, index * step);
}

/** Years of doses are made in this way. */
const stepDays = (date: Date, days: number): Date =>
  new Date(
    date.getFullYear(),
    date.getMonth(),
    date.getDate() + days,
    date.getHours(),
    date.getMinutes(),
    date.getSeconds(),
    date.getMilliseconds(),
  );

const byTime = (one: Date, other: Date): number => one.getTime() - other.getTime();
