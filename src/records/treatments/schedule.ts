import type { TreatmentItem, TreatmentRecurrence } from '../model/treatment';

/** Fields of an item that say when it has to be taken, and which doses were answered.
 *
 *  The **time zone in which a schedule was made** isn't stored, although its days and hours are those of that place.
 *  If the patient travels, the clock shows other hours, and summer time may begin on another day. So open doses are
 *  found in three steps:
 *  1. `schedule-place.ts` guesses the place. Most schedules end at midnight there, so the end date shows the time zone.
 *     Otherwise the week days of answered doses show it.
 *  2. `recurrence.ts` lists the doses on the week days of that place. The hour of the first dose is converted to the
 *     present time zone, and all later doses keep the converted hour (`same-hour.ts`).
 *  3. `open-doses.ts` finds the patient's answer about each dose by the planned time of the dose.
 *
 *  If the hours of a schedule were changed, here or on another device, an answer may still contain the old time of its
 *  dose. `changed-hours.ts` then finds the new time. It does so when an answer or a schedule is saved, and compares
 *  with the item as the service has it at that moment. */
export type Schedule = Pick<TreatmentItem, 'pastTimes' | 'recurrence' | 'scheduledTimes'>;

export const isRecurring = (recurrence: TreatmentItem['recurrence']): recurrence is TreatmentRecurrence =>
  Boolean(recurrence?.patternType);

/** Returns whether a recurrence has a dose on the week day of `time`. `ahead`: time difference to the place where the
 *  schedule was made, in milliseconds, positive if the clock there is ahead. */
export function isDue(time: number, { dailyType, patternType, weeklyDays }: TreatmentRecurrence, ahead = 0): boolean {
  if (patternType === 1 && dailyType === 1) return true;
  const day = weekDay(time, ahead);
  if (patternType === 2) return weeklyDays.includes(day);
  return patternType === 1 && dailyType === 2 && day !== 0 && day !== 6;
}

/** Returns the week day of `time`, 0 for Sunday, in a place where the clock is `ahead` milliseconds ahead of the clock
 *  here. Calculated in UTC, where summer time skips no hour. */
export const weekDay = (time: number, ahead = 0): number =>
  new Date(time - new Date(time).getTimezoneOffset() * 60_000 + ahead).getUTCDay();
