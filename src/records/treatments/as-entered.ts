import { scheduledDatesHelper } from '../../localization';
import type { TreatmentRecurrence } from '../model/treatment';
import { countDays, dueTimes, intervalOf } from './recurrence';
import { isDue, isRecurring, type Schedule } from './schedule';
import { endOfDay, readHere } from './schedule-place';

const MINUTE = 60_000;
const DAY = 1440 * MINUTE;
const LAST_SECOND = 59_000;

/** Returns the end of a course with a fixed number of days: the last second of `day`, without milliseconds. Other end
 *  dates end with 59.999 seconds, so `isCounted` can tell the two apart. */
export function endOfCourse(day: Date): Date {
  const end = endOfDay(day);
  end.setMilliseconds(0);
  return end;
}

/** Returns whether `endBy` was calculated from a number of days. `endBy` then has 59.000 seconds, not 59.999. */
const isCounted = ({ endBy, rangeType }: TreatmentRecurrence): boolean =>
  rangeType === 2 && Date.parse(endBy) % MINUTE === LAST_SECOND;

/** Returns a schedule as the patient has entered it. If the patient changes a course while it is running, only the days
 *  from the change on are stored. For a course with a fixed number of days, this function finds the first day again, so
 *  that the form shows the whole course. */
export function asEntered(item: Schedule): Pick<Schedule, 'recurrence' | 'scheduledTimes'> {
  const recurrence = readHere(item);
  const { scheduledTimes = [] } = item;
  // A recurrence without hours has no doses, so it is treated like an item without a recurrence.
  if (!scheduledTimes.length) return { recurrence: { weeklyDays: [] }, scheduledTimes };
  if (!isRecurring(recurrence)) return { recurrence, scheduledTimes };
  const isMoved = isCounted(item.recurrence as TreatmentRecurrence);
  const start = isMoved ? firstDay(item, recurrence) : new Date(scheduledTimes[0]!);
  const last = (isMoved || recurrence.rangeType === 1) && dueTimes(item).at(-1);
  // The form shows this date if the patient chooses an end date in place of a number of days.
  const endBy = last ? endOfDay(new Date(last)).toISOString() : recurrence.endBy;
  return {
    recurrence: { ...recurrence, rangeType: isMoved ? 1 : recurrence.rangeType, endBy },
    // Gives all times the same date, because the patient enters a single start date for the course.
    scheduledTimes: scheduledTimes.map((time) => onDay(start, new Date(time)).toISOString()).sort(),
  };
}

/** Returns the day on which the course began. The stored schedule doesn't tell it, because after a change only the
 *  remaining days are stored. So this function counts back from the first day that is still in the schedule. */
function firstDay(item: Schedule, recurrence: TreatmentRecurrence): Date {
  const { pastTimes = [], scheduledTimes = [] } = item;
  const date = new Date(scheduledTimes[0]!);
  const past = recurrence.endAfter - countDays(item);
  const { dailyType, days, patternType } = recurrence;
  const step = patternType === 1 && dailyType === 1 ? days : 1;
  // Estimates the date on which the course began: goes back from the first stored date until `past` days with doses
  // have been counted. A schedule with at least one week day has a dose at least every 7 days, so `past * 7` steps are
  // always enough. Without this limit, the loop would never end for a schedule that has no week day.
  for (let due = 0, day = 0; due < past && day < past * 7; day++) {
    date.setDate(date.getDate() - step);
    if (isDue(date.getTime(), recurrence)) due++;
  }
  // Finds the start by counting back over the days on which the patient answered a dose. Days without an answer are
  // missing from this count, so `first` can be too early.
  const answered = pastTimes
    .filter(({ assignedDate }) => assignedDate < startOfDay(scheduledTimes[0]!).toISOString())
    .map(({ assignedDate }) => startOfDay(assignedDate).getTime());
  const first = past > 0 && [...new Set(answered)].sort((one, other) => one - other).at(-past);
  // `date` is the start that was calculated from the schedule alone. If `first` is more than about one interval away
  // from it, `first` is taken to be wrong, and `date` is returned.
  return first && Math.abs(first - date.getTime()) < intervalOf(recurrence) + DAY ? new Date(first) : date;
}

const startOfDay = (time: string): Date => new Date(new Date(time).setHours(0, 0, 0, 0));

/** Returns the same time of day on another day. */
export function onDay(day: Date, time: Date): Date {
  // When summer time ends, one hour occurs twice, and `setHours` could return the wrong one.
  if (scheduledDatesHelper.areDatesInSameDay(time, day)) return time;
  const date = new Date(day);
  // Copies `time`, because Chromium remembers the hour of a `Date` that was read before. After a flight to another time
  // zone, that hour may be wrong.
  const here = new Date(time);
  date.setHours(here.getHours(), here.getMinutes(), here.getSeconds(), here.getMilliseconds());
  return date;
}
