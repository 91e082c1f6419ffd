import type { TreatmentItem, TreatmentRecurrence } from '../model/treatment';

/** What of an item says when it is taken, and when it was: the instant at which each hour began, how it is repeated, and the
 *  instants of the doses that were answered.
 *
 *  It doesn't say **where the schedule was made**, whose days and hours these are. A traveller's clock shows others, and is
 *  changed to summer time on other days. So what is due is found in this order:
 *  1. `schedule-place.ts` guesses the place: from the last moment of the schedule, else from the week days of the answers.
 *  2. `recurrence.ts` lists the doses on those days, at the hour that the clock shows here. `same-hour.ts` counts the hours.
 *  3. `open-doses.ts` gives each dose its answer: that of its instant.
 *
 *  Whatever else an answer could mean is settled when it or the schedule is stored, onto the item as the service has it by then:
 *  `changed-hours.ts` knows which dose is meant after hours were changed, here or on another device. */
export type Schedule = Pick<TreatmentItem, 'pastTimes' | 'recurrence' | 'scheduledTimes'>;

export const isRecurring = (recurrence: TreatmentItem['recurrence']): recurrence is TreatmentRecurrence =>
  Boolean(recurrence?.patternType);

/** Whether it is taken on the week day of a moment; `ahead` is how far the clock that counts is ahead of this one. */
export function isDue(time: number, { dailyType, patternType, weeklyDays }: TreatmentRecurrence, ahead = 0): boolean {
  if (patternType === 1 && dailyType === 1) return true;
  const day = weekDay(time, ahead);
  if (patternType === 2) return weeklyDays.includes(day);
  return patternType === 1 && dailyType === 2 && day !== 0 && day !== 6;
}

/** In UTC, where no hour is skipped. */
export const weekDay = (time: number, ahead = 0): number =>
  new Date(time - new Date(time).getTimezoneOffset() * 60_000 + ahead).getUTCDay();
