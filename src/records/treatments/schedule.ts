import type { TreatmentItem, TreatmentRecurrence } from '../model/treatment';

/** Fields of an item that say when it has to be taken, and which doses were answered.
 *
 *  The time zone in which a schedule was made isn't stored. So open doses are found in three steps:
 *  1. `schedule-place.ts` guesses the time zone.
 *  2. `recurrence.ts` lists the doses on the week days of that time zone.
 *  3. `open-doses.ts` finds the patient's answer about each dose. */
export type Schedule = Pick<TreatmentItem, 'pastTimes' | 'recurrence' | 'scheduledTimes'>;

export const isRecurring = (recurrence: TreatmentItem['recurrence']): recurrence is TreatmentRecurrence =>
  Boolean(recurrence?.patternType);

/** Returns whether the schedule includes the week day of `time`. `ahead` is the number of milliseconds by which the
 *  clock in the place where the schedule was made is ahead of the clock here. `clockAhead` guesses it. */
export function isDue(time: number, { dailyType, patternType, weeklyDays }: TreatmentRecurrence, ahead = 0): boolean {
  if (patternType === 1 && dailyType === 1) return true;
  const day = weekDay(time, ahead);
  if (patternType === 2) return weeklyDays.includes(day);
  return patternType === 1 && dailyType === 2 && day !== 0 && day !== 6;
}

/** Returns the week day of `time`, 0 for Sunday, in a place where it is `ahead` milliseconds later than here. */
export const weekDay = (time: number, ahead = 0): number =>
  // `new Date(time + ahead).getDay()` would be wrong if summer time begins or ends on this device between `time` and
  // `time + ahead`.
  new Date(time - new Date(time).getTimezoneOffset() * 60_000 + ahead).getUTCDay();
