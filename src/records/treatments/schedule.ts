import type { TreatmentItem, TreatmentRecurrence } from '../model/treatment';

/** Fields of an item that say when it is and was taken: the first dose at each hour, the recurrence,
 *  and the instants of the doses that were answered.
 *
 *  The **time zone in which a schedule was made** isn't stored, although its days and hours are those of that place. A
 *  traveller's clock shows others, and is changed to summer time on other days. So open doses are found in three steps:
 *  1. `schedule-place.ts` guesses the place from the end date, or else from the week days of the answers.
 *  2. `recurrence.ts` lists the doses on these days, at the local time of the first dose (`same-hour.ts`). After a
 *     flight, that is another hour on the clock.
 *  3. `open-doses.ts` finds the answer to each dose by its instant.
 *
 *  An answer may be for a dose whose hour was changed meanwhile, here or on another device. `changed-hours.ts` finds
 *  the dose that is meant. That happens when the answer or the schedule is stored, based on the item as the service has
 *  it then. */
export type Schedule = Pick<TreatmentItem, 'pastTimes' | 'recurrence' | 'scheduledTimes'>;

export const isRecurring = (recurrence: TreatmentItem['recurrence']): recurrence is TreatmentRecurrence =>
  Boolean(recurrence?.patternType);

/** Returns whether a recurrence has a dose on the week day of `time`. `ahead`: see `clockAhead`. */
export function isDue(time: number, { dailyType, patternType, weeklyDays }: TreatmentRecurrence, ahead = 0): boolean {
  if (patternType === 1 && dailyType === 1) return true;
  const day = weekDay(time, ahead);
  if (patternType === 2) return weeklyDays.includes(day);
  return patternType === 1 && dailyType === 2 && day !== 0 && day !== 6;
}

/** Returns the week day of a moment, 0 for Sunday. `ahead`: see `clockAhead`. Calculated in UTC, where no hour is
 *  skipped. */
export const weekDay = (time: number, ahead = 0): number =>
  new Date(time - new Date(time).getTimezoneOffset() * 60_000 + ahead).getUTCDay();
