import { parseDate } from '../../localization';
import type { IsoDate } from '../../shell/requests/wire-types';
import type { TreatmentItem, TreatmentRecurrence } from '../model/treatment';
import { isDue, isRecurring, type Schedule, weekDay } from './schedule';

const HOUR = 3_600_000;
const DAY = 24 * HOUR;
/** From Hawaii to New Zealand. */
const FURTHEST_EAST = 13 * HOUR;
/** Enough to tell the days of a week. */
const LATEST_ANSWERS = 20;
/** no difference first, then the nearest */
const differences = Array.from({ length: 27 }, (_, index) => HOUR * (index % 2 ? 1 : -1) * Math.ceil(index / 2));
/** The end may lie in summer, and the dose in winter. */
const SUMMER_TIMES = 5;

/** How far the clocks are ahead of this one where a schedule was made: Monday 6:00 in Sofia is still Sunday in New York. */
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

/** Those of the first day may belong to the schedule before, but for those to its own first doses. */
function latestAnswers({ pastTimes = [], scheduledTimes = [] }: Schedule): number[] {
  const firsts = scheduledTimes.map((time) => Date.parse(time));
  const answers = pastTimes.slice(-LATEST_ANSWERS).map(({ assignedDate }) => Date.parse(assignedDate));
  return answers.filter((time) => time > Math.min(...firsts) + DAY || firsts.includes(time));
}

/** A repetition in the days of this place, to be read and changed here. */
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

/** So the last day has the same name here. */
const nearestEndOfDay = (end: Date): IsoDate => endOfDay(new Date(end.getTime() - DAY / 2)).toISOString();

export function endOfDay(day: Date): Date {
  const end = new Date(day);
  end.setHours(23, 59, 59, 999);
  return end;
}

const goesByWeekDay = ({ dailyType, patternType }: TreatmentRecurrence): boolean =>
  patternType === 2 || dailyType === 2;

/** The end that is stored with most schedules is the last moment of a day where it was made. */
function aheadByEnd({ endBy }: TreatmentRecurrence): number | undefined {
  const end = parseDate(endBy);
  // Or the last second.
  const midnight = Math.ceil((Number(end) + 1) / 1000) * 1000;
  if (!end || midnight % (HOUR / 4)) return undefined;
  const offset = DAY - (midnight % DAY);
  const here = -end.getTimezoneOffset() * 60_000;
  return (offset > FURTHEST_EAST ? offset - DAY : offset) - here;
}
