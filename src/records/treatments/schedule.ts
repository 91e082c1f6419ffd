import type { TreatmentItem, TreatmentRecurrence } from '../model/treatment';

/** What of an item says when it is taken, and when it was. */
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
