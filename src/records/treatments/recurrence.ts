import { parseDate } from '../../localization';
import type { TreatmentRecurrence } from '../model/treatment';
import { sameHour } from './same-hour';
import { isDue, isRecurring, type Schedule } from './schedule';
import { clockAhead } from './schedule-place';

const DAY = 86_400_000;
/** number of days for which doses are listed in advance */
const DAYS_AHEAD = 7;
/** the longest schedule that can be entered: 999 weekly doses */
const LONGEST = 999 * 7 * DAY;

/** Returns the sorted times of all doses until a week after `now`. Without `now`, returns the whole schedule. */
export function dueTimes(item: Schedule, now?: Date): number[] {
  const { recurrence, scheduledTimes = [] } = item;
  const firsts = scheduledTimes.map((time) => parseDate(time)!);
  const horizon = now ? sameHour(now)(DAYS_AHEAD) : Math.max(...firsts.map(Number)) + LONGEST;
  // After a flight, doses stay at the same moments, not at the same hours of the local clock. Otherwise a dose that was
  // taken at 8:00 before the flight could be due again at 8:00 after it. `clockAhead` is needed only to find the week
  // day: Monday, 6:00 in Sofia is still Sunday in New York.
  const times = isRecurring(recurrence)
    ? firsts.flatMap((first) => occurrences(first, recurrence, horizon, clockAhead(item)))
    : firsts.map(Number).filter((time) => time <= horizon);
  return times.sort((one, other) => one - other);
}

/** Returns on how many days a schedule has doses. Only the first of the `scheduledTimes` is used, so that a day with
 *  several doses counts once. `until`: only doses before this time are counted. */
export const countDays = (item: Schedule, until = Number.POSITIVE_INFINITY): number =>
  dueTimes({ ...item, scheduledTimes: item.scheduledTimes?.slice(0, 1) }).filter((time) => time < until).length;

/** Returns the time of the first dose at or after `from`. `date`: time from which the schedule repeats. `later`: number
 *  of doses to skip. */
export function firstDose(from: number, date: Date, recurrence: TreatmentRecurrence, later = 0): number {
  const candidate = candidates(date, recurrence);
  // Rounded, because a day on which the clocks are changed has 23 or 25 hours.
  const step = Math.round((candidate(1) - candidate(0)) / DAY) * DAY;
  let index = Math.floor((from - date.getTime()) / step) - 1;
  while (candidate(index) < from) index++;
  const times = Array.from({ length: 7 * (later + 1) }, (_, day) => candidate(index + day));
  // If the schedule has no week day at all, every day counts.
  return times.filter((time) => isDue(time, recurrence))[later] ?? times[later]!;
}

/** Returns the shortest interval between two days of a schedule, in milliseconds. */
export function intervalOf({ dailyType, days, patternType, weeklyDays }: TreatmentRecurrence): number {
  if (patternType === 1) return dailyType === 1 ? days * DAY : DAY;
  const gaps = weeklyDays.flatMap((day) => weeklyDays.map((other) => (other - day + 7) % 7 || 7));
  return Math.min(7, ...gaps) * DAY;
}

/** Returns the times of a course's doses, from `first` until `horizon`. All doses are at the same time of day as
 *  `first`. */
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
    // The comparison is negated on purpose, because an unreadable date (NaN) has to end the loop as well.
    if (!(time <= end)) break;
    // The schedule may have been made in another time zone, where it can be another day of the week at this `time`.
    // `ahead` is the number of milliseconds by which the clocks there are ahead of this device's clock.
    if (isDue(time, recurrence, ahead)) times.push(time);
  }
  return times;
}

/** Returns a function that calculates the time of the n-th candidate for a dose: every day, or every few days if the
 *  treatment is taken at such an interval. The caller then leaves out the days on which no dose is planned, such as the
 *  wrong week days. */
function candidates(first: Date, { dailyType, days, patternType }: TreatmentRecurrence): (index: number) => number {
  const step = patternType === 1 && dailyType === 1 ? Math.max(1, Math.floor(days) || 1) : 1;
  const hour = sameHour(first);
  // Counts from `first`, because summer time may have moved the previous dose to another hour.
  return (index) => hour(index * step);
}
