import { scheduledDatesHelper } from '../../localization';
import type { TreatmentRecurrence } from '../model/treatment';
import { countDays, dueTimes, intervalOf } from './recurrence';
import { isDue, isRecurring, type Schedule } from './schedule';
import { endOfDay, readHere } from './schedule-place';

const MINUTE = 60_000;
const DAY = 1440 * MINUTE;
const LAST_SECOND = 59_000;

/** Returns the end date that is stored when the patient changes the schedule of a course with a fixed number of days.
 *  `day`: last day of the course. Without an end date, the fixed number would be counted again from the first new date.
 *  The number itself is still stored, because the form shows it.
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

/** Returns a schedule as the patient has entered it: all hours begin on the first day, and `endAfter` counts all days
 *  with doses since then. Days are those of the present time zone. If `endAfter` limits the course, `endBy` is the day
 *  of its last dose. The form shows this day if the patient chooses an end date instead. */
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
 *  course, without the first `past` days. Normally the patient has answered a dose on each of these days, so the first
 *  one is found in `pastTimes`. If it is missing there, or isn't near `date`, returns `date`: the stored start, moved
 *  back by `past` days on which the present schedule has doses. */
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

/** Returns the same time of day on another day. A time that is on that day already is returned unchanged, because the
 *  answer about a dose is found by the exact time of the dose. */
export function onDay(day: Date, time: Date): Date {
  if (scheduledDatesHelper.areDatesInSameDay(time, day)) return time;
  const date = new Date(day);
  // Copies `time`, because Chromium remembers the hour of a `Date` that was read before. After a flight to another time
  // zone, that hour may be wrong.
  const here = new Date(time);
  date.setHours(here.getHours(), here.getMinutes(), here.getSeconds(), here.getMilliseconds());
  return date;
}
