import { calendar, scheduledDatesHelper } from '../../localization';
import type { TreatmentRecurrence } from '../model/treatment';
import { findOpen } from './open-doses';
import { dueTimes, firstDue, intervalOf, lastDate, nextDate } from './recurrence';
import { isRecurring, type Schedule } from './schedule';
import { endOfDay } from './schedule-place';

/** When a schedule is about to be changed, in milliseconds. */
export interface DosesSoFar {
  today: number[];
  answeredToday: number[];
  /** those of them whose answer was given elsewhere, at another instant */
  answeredElsewhere: number[];
  /** the latest, or 0 */
  taken: number;
  /** from one dose to the next */
  interval: number;
}

export function dosesSoFar(item: Schedule): DosesSoFar {
  const { pastTimes = [], recurrence, scheduledTimes = [] } = item;
  const times = dueTimes(item, calendar.now());
  const isOpen = findOpen(times, item);
  const isToday = (time: number) => scheduledDatesHelper.isToday(new Date(time));
  const answeredToday = times.filter((time, index) => !isOpen[index] && isToday(time));
  const answers = new Set(pastTimes.map(({ assignedDate }) => Date.parse(assignedDate)));
  const taken = pastTimes.filter(({ isSkipped }) => !isSkipped).map(({ assignedDate }) => Date.parse(assignedDate));
  return {
    today: times.filter(isToday),
    answeredToday,
    answeredElsewhere: answeredToday.filter((time) => !answers.has(time)),
    taken: taken.reduce((latest, time) => Math.max(latest, time), 0),
    interval: isRecurring(recurrence) ? intervalOf(recurrence) / scheduledTimes.length : 0,
  };
}

/** New hours of a schedule. These begin later, and the end stays the same for all:
 *  - one that takes the place of an hour whose dose was answered today
 *  - one that stays, if its answer of today has another instant: from now on that is the first dose
 *  - the only one, while the last dose is nearer than the next one would have been: nobody is to take a second tablet because
 *    it was moved, such as to the week day of another country */
export function beginLater(
  { answeredElsewhere, answeredToday, interval, taken, today }: DosesSoFar,
  times: Date[],
  recurrence: TreatmentRecurrence,
): { times: Date[]; recurrence: TreatmentRecurrence } {
  const instants = times.map(Number);
  const isNew = (time: Date) => !today.includes(time.getTime()) && scheduledDatesHelper.isToday(time);
  const moved = new Set(times.filter((time) => answeredElsewhere.includes(time.getTime())));
  for (const replaced of answeredToday.filter((time) => !instants.includes(time))) {
    const distance = (time: Date) => Math.abs(time.getTime() - replaced);
    const [nearest] = times.filter((time) => isNew(time) && !moved.has(time)).sort((a, b) => distance(a) - distance(b));
    if (nearest) moved.add(nearest);
  }
  const least = times.length > 1 ? 0 : Math.min(interval, intervalOf(recurrence)) / 2;
  const isTooSoon = (time: Date) => {
    const first = firstDue(time, recurrence);
    return first > taken && first < taken + least && !today.includes(first);
  };
  const begins = times.map((time) => {
    let begin = moved.has(time) ? nextDate(time, recurrence) : time;
    while (isTooSoon(begin)) begin = nextDate(begin, recurrence);
    return begin;
  });
  if (begins.every((begin, index) => begin === times[index])) return { times, recurrence };
  const last = recurrence.rangeType === 1 && lastDate(times[0]!, recurrence);
  return {
    times: begins,
    recurrence: last ? { ...recurrence, rangeType: 2, endBy: endOfDay(last).toISOString() } : recurrence,
  };
}
