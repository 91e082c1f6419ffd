import { parseDate } from '../../localization';
import type { IsoDate } from '../../shell/requests/wire-types';
import type { TreatmentItem, TreatmentRecurrence } from '../model/treatment';
import { isDue, isRecurring, type Schedule, weekDay } from './schedule';

const HOUR = 3_600_000;
const DAY = 24 * HOUR;
/** Largest offset from UTC in the east, in milliseconds, as in New Zealand. Midnight comes at the same moment to places
 *  14 hours ahead of UTC and 10 hours behind it. In such a case, `aheadByEnd` assumes the place in the west. */
const FURTHEST_EAST = 13 * HOUR;
/** number of the latest answered doses that `clockAhead` compares with the week days of a schedule */
const LATEST_ANSWERS = 20;
/** time differences that `clockAhead` tries, in milliseconds: 0, one hour ahead, one hour behind, two hours ahead and
 *  so on */
const differences = Array.from({ length: 27 }, (_, index) => HOUR * (index % 2 ? 1 : -1) * Math.ceil(index / 2));
/** Number of `differences` to try if the end date has already shown the time difference. On the day of a dose, the time
 *  difference can be up to two hours larger or smaller, because both places may change to or from summer time before
 *  the end date. */
const SUMMER_TIMES = 5;

/** Guesses in which time zone a schedule was made. Returns the time difference to that place in milliseconds, positive
 *  if the clock there is ahead. The week days of the schedule are those of that place: Monday, 6:00 in Sofia is still
 *  Sunday in New York. */
export function clockAhead(item: Schedule): number {
  const { recurrence } = item;
  if (!isRecurring(recurrence) || !goesByWeekDay(recurrence)) return 0;
  const known = aheadByEnd(recurrence);
  const answered = latestAnswers(item);
  const places = differences.slice(0, known === undefined ? differences.length : SUMMER_TIMES);
  let best = { ahead: known ?? 0, count: -1 };
  for (const difference of places) {
    const ahead = (known ?? 0) + difference;
    const count = answered.filter((time) => isDue(time, recurrence, ahead)).length;
    if (count > best.count) best = { ahead, count };
    if (count === answered.length) break;
  }
  return best.ahead;
}

/** Returns the planned times of the latest answered doses of this schedule. `pastTimes` also contains answers about
 *  earlier schedules, even from the first day of this one. So until the end of that day, an answer counts only if the
 *  time of its dose is in `scheduledTimes`. */
function latestAnswers({ pastTimes = [], scheduledTimes = [] }: Schedule): number[] {
  const firsts = scheduledTimes.map((time) => Date.parse(time));
  const answers = pastTimes.slice(-LATEST_ANSWERS).map(({ assignedDate }) => Date.parse(assignedDate));
  return answers.filter((time) => time > Math.min(...firsts) + DAY || firsts.includes(time));
}

/** Converts the week days and the end date of a recurrence to the present time zone, because the patient sees and
 *  changes them in this time zone. */
export function readHere(item: Schedule): TreatmentItem['recurrence'] {
  const { recurrence, scheduledTimes = [] } = item;
  if (!isRecurring(recurrence)) return recurrence;
  const endBy = aheadByEnd(recurrence) ? nearestEndOfDay(parseDate(recurrence.endBy)!) : recurrence.endBy;
  const first = Date.parse(scheduledTimes[0] ?? '');
  const shift = weekDay(first, clockAhead(item)) - weekDay(first);
  if (!shift) return endBy === recurrence.endBy ? recurrence : { ...recurrence, endBy };
  const days = recurrence.patternType === 2 ? recurrence.weeklyDays : [1, 2, 3, 4, 5];
  return { ...recurrence, patternType: 2, weeklyDays: days.map((day) => (day - shift + 7) % 7).sort(), endBy };
}

/** Converts the end of a day in another time zone to the nearest end of a day here. That is the same date, unless the
 *  clocks are more than 12 hours apart. */
const nearestEndOfDay = (end: Date): IsoDate => endOfDay(new Date(end.getTime() - DAY / 2)).toISOString();

export function endOfDay(day: Date): Date {
  const end = new Date(day);
  end.setHours(23, 59, 59, 999);
  return end;
}

const goesByWeekDay = ({ dailyType, patternType }: TreatmentRecurrence): boolean =>
  patternType === 2 || dailyType === 2;

/** Guesses the time difference to the place where the schedule was made, in milliseconds, positive if the clock there
 *  is ahead. Assumes that the schedule ends with the last moment of a day in that place, as most schedules do. Returns
 *  undefined if there is no time zone in which the schedule ends at midnight. */
function aheadByEnd({ endBy }: TreatmentRecurrence): number | undefined {
  const end = parseDate(endBy);
  // Rounded up to the next second, because some schedules end with the last second of a day, not its last millisecond.
  const midnight = Math.ceil((Number(end) + 1) / 1000) * 1000;
  if (!end || midnight % (HOUR / 4)) return undefined;
  const offset = DAY - (midnight % DAY);
  const here = -end.getTimezoneOffset() * 60_000;
  return (offset > FURTHEST_EAST ? offset - DAY : offset) - here;
}
