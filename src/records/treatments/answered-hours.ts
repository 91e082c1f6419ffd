import { calendar, scheduledDatesHelper } from '../../localization';
import type { TreatmentRecurrence } from '../model/treatment';
import { findOpen } from './open-doses';
import { dueTimes, lastDate, nextDate } from './recurrence';
import type { Schedule } from './schedule';
import { endOfDay } from './schedule-place';

interface Hours {
  times: Date[];
  recurrence: TreatmentRecurrence;
}

/** New hours of a schedule. One that takes the place of an hour whose dose was answered today begins with the next day:
 *  nobody is to take a second tablet because it was moved. The end stays the same for all. */
export function beginTomorrow(before: Schedule, times: Date[], recurrence: TreatmentRecurrence): Hours {
  const known = dueTimes(before, calendar.now());
  const isOpen = findOpen(known, before);
  const isStill = new Set(times.map(Number));
  const replaced = known.filter(
    (time, index) => !isOpen[index] && !isStill.has(time) && scheduledDatesHelper.isToday(new Date(time)),
  );
  const isNew = (time: Date) => !known.includes(time.getTime()) && scheduledDatesHelper.isToday(time);
  const moved = new Set<Date>();
  for (const answered of replaced) {
    const distance = (time: Date) => Math.abs(time.getTime() - answered);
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
