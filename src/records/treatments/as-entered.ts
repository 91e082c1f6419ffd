import { scheduledDatesHelper } from '../../localization';
import type { TreatmentRecurrence } from '../model/treatment';
import { countDays } from './recurrence';
import { isDue, isRecurring, type Schedule } from './schedule';
import { endOfDay, readHere } from './schedule-place';

const MINUTE = 60_000;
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

/** A schedule as somebody has entered it, in the days of this place: all its hours on the first day, and how often in all. */
export function asEntered(item: Schedule): Pick<Schedule, 'recurrence' | 'scheduledTimes'> {
  const recurrence = readHere(item);
  const { scheduledTimes = [] } = item;
  const [first] = scheduledTimes;
  if (!isRecurring(recurrence) || !first) return { recurrence, scheduledTimes };
  const isNumber = isCounted(item.recurrence as TreatmentRecurrence);
  const left = isNumber ? countDays(item) : recurrence.endAfter;
  const start = stepBack(new Date(first), recurrence, recurrence.endAfter - left);
  return {
    recurrence: isNumber ? { ...recurrence, rangeType: 1 } : recurrence,
    scheduledTimes: scheduledTimes.map((time) => onDay(start, new Date(time)).toISOString()).sort(),
  };
}

/** to an earlier dose */
function stepBack(from: Date, recurrence: TreatmentRecurrence, times: number): Date {
  const date = new Date(from);
  const { dailyType, days, patternType } = recurrence;
  const step = patternType === 1 && dailyType === 1 ? days : 1;
  for (let left = times * 7; left > 0; left -= isDue(date.getTime(), recurrence) ? 7 : 1)
    date.setDate(date.getDate() - step);
  return date;
}

/** Answers are found by the exact instant of a dose, so a time that stays on its day is never built anew. */
export function onDay(day: Date, time: Date): Date {
  if (scheduledDatesHelper.areDatesInSameDay(time, day)) return time;
  const date = new Date(day);
  // In Chromium a date that was read before a flight may keep its old hour.
  const here = new Date(time);
  date.setHours(here.getHours(), here.getMinutes(), here.getSeconds(), here.getMilliseconds());
  return date;
}
