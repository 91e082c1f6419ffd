import { parseDate } from '../../localization';
import type { TreatmentRecurrence } from '../model/treatment';
import { sameHour } from './same-hour';
import { isDue, isRecurring, type Schedule } from './schedule';
import { clockAhead } from './schedule-place';

const DAY = 86_400_000;
/** How far ahead doses are known. */
const DAYS_AHEAD = 7;
/** A dose each week, as often as can be entered. */
const LONGEST = 999 * 7 * DAY;

/** Every dose until a week from now, in milliseconds, the earliest first; without a moment all until the end. A flight moves none:
 *  at the hour of home, what was taken in the evening in Sofia would be due again two hours later in Auckland. */
export function dueTimes(item: Schedule, now?: Date): number[] {
  const { recurrence, scheduledTimes = [] } = item;
  const firsts = scheduledTimes.map((time) => parseDate(time)!);
  const horizon = now ? sameHour(now)(DAYS_AHEAD) : Math.max(...firsts.map(Number)) + LONGEST;
  const times = isRecurring(recurrence)
    ? firsts.flatMap((first) => occurrences(first, recurrence, horizon, clockAhead(item)))
    : firsts.map(Number).filter((time) => time <= horizon);
  return times.sort((one, other) => one - other);
}

/** On how many days something is taken, at least at its first hour. */
export const countDays = (item: Schedule, until = Number.POSITIVE_INFINITY): number =>
  dueTimes({ ...item, scheduledTimes: item.scheduledTimes?.slice(0, 1) }).filter((time) => time < until).length;

/** The first dose from a moment on, or one so many `later`, of a schedule that comes by `date`, be that before or after it. One
 *  without any day is never due, but begins. */
export function firstDose(from: number, date: Date, recurrence: TreatmentRecurrence, later = 0): number {
  const candidate = candidates(date, recurrence);
  // One of these days may have 23 hours.
  const step = Math.round((candidate(1) - candidate(0)) / DAY) * DAY;
  let index = Math.floor((from - date.getTime()) / step) - 1;
  while (candidate(index) < from) index++;
  const times = Array.from({ length: 7 * (later + 1) }, (_, day) => candidate(index + day));
  return times.filter((time) => isDue(time, recurrence))[later] ?? times[later]!;
}

/** The least time from one day of a schedule to the next, in milliseconds. */
export function intervalOf({ dailyType, days, patternType, weeklyDays }: TreatmentRecurrence): number {
  if (patternType === 1) return dailyType === 1 ? days * DAY : DAY;
  const gaps = weeklyDays.flatMap((day) => weeklyDays.map((other) => (other - day + 7) % 7 || 7));
  return Math.min(7, ...gaps) * DAY;
}

/** Of one time of day. */
function occurrences(first: Date, recurrence: TreatmentRecurrence, horizon: number, ahead: number): number[] {
  const { endAfter, endBy, rangeType } = recurrence;
  const end = Math.min(horizon, rangeType === 2 ? Number(parseDate(endBy)) || horizon : horizon);
  const most = rangeType === 1 ? endAfter : Number.POSITIVE_INFINITY;
  const times: number[] = [];
  const candidate = candidates(first, recurrence);
  const isEverDue = Array.from({ length: 7 }, (_, day) => day * DAY).some((time) => isDue(time, recurrence));
  if ((rangeType !== 1 && rangeType !== 2) || !isEverDue) return times;
  for (let index = 0; times.length < most; index++) {
    const time = candidate(index);
    // Written so that an unreadable date ends it, too.
    if (!(time <= end)) break;
    if (isDue(time, recurrence, ahead)) times.push(time);
  }
  return times;
}

/** Counted from the first one each time, so that an hour which the clock skips on one day is back on the next. */
function candidates(first: Date, { dailyType, days, patternType }: TreatmentRecurrence): (index: number) => number {
  const step = patternType === 1 && dailyType === 1 ? Math.max(1, Math.floor(days) || 1) : 1;
  const hour = sameHour(first);
  return (index) => hour(index * step);
}
