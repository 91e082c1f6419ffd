import { calendar, scheduledDatesHelper } from '../../localization';
import type { TreatmentRecurrence } from '../model/treatment';
import { findOpen } from './open-doses';
import { dueTimes, lastDate, nextDate } from './recurrence';
import type { Schedule } from './schedule';
import { endOfDay } from './schedule-place';

/** Today's doses, in milliseconds. */
export interface DosesToday {
  all: number[];
  answered: number[];
}

export function dosesToday(item: Schedule): DosesToday {
  const times = dueTimes(item, calendar.now());
  const isOpen = findOpen(times, item);
  const isToday = (time: number) => scheduledDatesHelper.isToday(new Date(time));
  return { all: times.filter(isToday), answered: times.filter((time, index) => !isOpen[index] && isToday(time)) };
}

/** New hours of a schedule. One that takes the place of an hour whose dose was answered today begins later: nobody is to take
 *  a second tablet because it was moved. The end stays the same for all. */
export function beginLater(
  { all, answered }: DosesToday,
  times: Date[],
  recurrence: TreatmentRecurrence,
): { times: Date[]; recurrence: TreatmentRecurrence } {
  const instants = times.map(Number);
  const isNew = (time: Date) => !all.includes(time.getTime()) && scheduledDatesHelper.isToday(time);
  const moved = new Set<Date>();
  for (const replaced of answered.filter((time) => !instants.includes(time))) {
    const distance = (time: Date) => Math.abs(time.getTime() - replaced);
    const [nearest] = times.filter((time) => isNew(time) && !moved.has(time)).sort((a, b) => distance(a) - distance(b));
    if (nearest) moved.add(nearest);
  }
  if (!moved.size) return { times, recurrence };
  const last = recurrence.rangeType === 1 && lastDate(times[0]!, recurrence);
  return {
    times: times.map((time) => (moved.has(time) ? nextDate(time, recurrence) : time)),
    recurrence: last ? { ...recurrence, rangeType: 2, endBy: endOfDay(last).toISOString() } : recurrence,
  };
}
