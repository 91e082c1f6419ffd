import { scheduledDatesHelper } from '../../localization';
import type { TreatmentRecurrence } from '../model/treatment';
import { countDays, dueTimes, intervalOf } from './recurrence';
import { isDue, isRecurring, type Schedule } from './schedule';
import { endOfDay, readHere } from './schedule-place';

const MINUTE = 60_000;
const DAY = 1440 * MINUTE;
const LAST_SECOND = 59_000;

/** Returns the end date that is stored when the patient changes the schedule of a course with a fixed number of days.
 *  `day`: last day of the course. The changed schedule has a new first date. Without an end date, all days of the
 *  course would be counted again from this date, and the course would become too long. The number of days is still
 *  stored, because the form shows it.
 *
 *  The returned date ends with 59.000 seconds. An end date that the patient has chosen ends with 59.999 seconds.
 *  `isCounted` distinguishes the two by this difference. */
export function endOfCourse(day: Date): Date {
  const end = endOfDay(day);
  end.setMilliseconds(0);
  return end;
}

const isCounted = ({ endBy, rangeType }: TreatmentRecurrence): boolean =>
  rangeType === 2 && Date.parse(endBy) % MINUTE === LAST_SECOND;

/** Returns a schedule as the patient has entered it. After a change, the stored schedule contains only the remaining
 *  days, and its hours may begin on different days. In the returned schedule, all hours begin on the same day. If
 *  `endAfter` limits the course, this is the first day of the whole course, and `endBy` is the day of the last dose.
 *  The form shows `endBy` if the patient chooses an end date instead. Days are those of the present time zone. */
export function asEntered(item: Schedule): Pick<Schedule, 'recurrence' | 'scheduledTimes'> {
  const recurrence = readHere(item);
  const { scheduledTimes = [] } = item;
  // A recurrence without hours has no doses, so it is treated like an item without a recurrence.
  if (!scheduledTimes.length) return { recurrence: { weeklyDays: [] }, scheduledTimes };
  if (!isRecurring(recurrence)) return { recurrence, scheduledTimes };
  const isMoved = isCounted(item.recurrence as TreatmentRecurrence);
  const start = isMoved ? firstDay(item, recurrence) : new Date(scheduledTimes[0]!);
  const last = (isMoved || recurrence.rangeType === 1) && dueTimes(item).at(-1);
  const endBy = last ? endOfDay(new Date(last)).toISOString() : recurrence.endBy;
  return {
    recurrence: { ...recurrence, rangeType: isMoved ? 1 : recurrence.rangeType, endBy },
    scheduledTimes: scheduledTimes.map((time) => onDay(start, new Date(time)).toISOString()).sort(),
  };
}

/** Returns the first day of a course whose schedule was changed. The stored schedule contains only the rest of the
 *  course, without the first `past` days. There are two ways to find the first day:
 *  - `date` is an estimate: the stored start, moved back by `past` days on which the present schedule has doses.
 *  - `first` is the stored start, moved back by `past` days on which the patient has answered a dose. This is wrong if
 *    a day has no answer. So `first` is returned only if it is near `date`. */
function firstDay(item: Schedule, recurrence: TreatmentRecurrence): Date {
  const { pastTimes = [], scheduledTimes = [] } = item;
  const date = new Date(scheduledTimes[0]!);
  const past = recurrence.endAfter - countDays(item);
  const { dailyType, days, patternType } = recurrence;
  const step = patternType === 1 && dailyType === 1 ? days : 1;
  // A schedule has a dose at least once in 7 steps, so `past * 7` steps are enough. This limit also ends the loop if
  // the schedule has no week day at all.
  for (let due = 0, day = 0; due < past && day < past * 7; day++) {
    date.setDate(date.getDate() - step);
    if (isDue(date.getTime(), recurrence)) due++;
  }
  const answered = pastTimes
    .filter(({ assignedDate }) => assignedDate < startOfDay(scheduledTimes[0]!).toISOString())
    .map(({ assignedDate }) => startOfDay(assignedDate).getTime());
  const first = past > 0 && [...new Set(answered)].sort((one, other) => one - other).at(-past);
  return first && Math.abs(first - date.getTime()) < intervalOf(recurrence) + DAY ? new Date(first) : date;
}

const startOfDay = (time: string): Date => new Date(new Date(time).setHours(0, 0, 0, 0));

/** Returns the same time of day on another day. If `time` is on `day` already, returns `time` itself: when summer time
 *  ends, one hour occurs twice, and the calculation could return the wrong one. */
export function onDay(day: Date, time: Date): Date {
  if (scheduledDatesHelper.areDatesInSameDay(time, day)) return time;
  const date = new Date(day);
  // Copies `time`, because Chromium remembers the hour of a `Date` that was read before. After a flight to another time
  // zone, that hour may be wrong.
  const here = new Date(time);
  date.setHours(here.getHours(), here.getMinutes(), here.getSeconds(), here.getMilliseconds());
  return date;
}
