import { scheduledDatesHelper } from '../../localization';
import type { TreatmentRecurrence } from '../model/treatment';
import { countDays, dueTimes, intervalOf } from './recurrence';
import { isDue, isRecurring, type Schedule } from './schedule';
import { endOfDay, readHere } from './schedule-place';

const MINUTE = 60_000;
const DAY = 1440 * MINUTE;
const LAST_SECOND = 59_000;

/** Of a number of times whose hours were changed on the way. The service counts from the hours that it has, so it gets the last
 *  day, and the number stands beside it for the form. That such a day ends with its last second, and one that somebody has chosen
 *  with its last millisecond, tells the two apart. */
export function endOfCourse(day: Date): Date {
  const end = endOfDay(day);
  end.setMilliseconds(0);
  return end;
}

const isCounted = ({ endBy, rangeType }: TreatmentRecurrence): boolean =>
  rangeType === 2 && Date.parse(endBy) % MINUTE === LAST_SECOND;

/** A schedule as somebody has entered it, in the days of this place: all its hours on the first day, and how often in all. Beside
 *  such a number stands its last day, for whoever chooses a date instead. */
export function asEntered(item: Schedule): Pick<Schedule, 'recurrence' | 'scheduledTimes'> {
  const recurrence = readHere(item);
  const { scheduledTimes = [] } = item;
  // Without any hour nothing is repeated.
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

/** Where its number counts from: so many doses ago. Those that were answered tell it, or else the days of the schedule. */
function firstDay(item: Schedule, recurrence: TreatmentRecurrence): Date {
  const { pastTimes = [], scheduledTimes = [] } = item;
  const date = new Date(scheduledTimes[0]!);
  const past = recurrence.endAfter - countDays(item);
  const { dailyType, days, patternType } = recurrence;
  const step = patternType === 1 && dailyType === 1 ? days : 1;
  // One of seven is due, unless it has no day at all.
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

/** Answers are found by the exact instant of a dose, so a time that stays on its day is never built anew. */
export function onDay(day: Date, time: Date): Date {
  if (scheduledDatesHelper.areDatesInSameDay(time, day)) return time;
  const date = new Date(day);
  // In Chromium a date that was read before a flight may keep its old hour.
  const here = new Date(time);
  date.setHours(here.getHours(), here.getMinutes(), here.getSeconds(), here.getMilliseconds());
  return date;
}
