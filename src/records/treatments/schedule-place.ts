import { parseDate } from '../../localization';
import type { IsoDate } from '../../shell/requests/wire-types';
import type { TreatmentItem, TreatmentRecurrence } from '../model/treatment';
import { isDue, isRecurring, type Schedule, weekDay } from './schedule';

const HOUR = 3_600_000;
const DAY = 24 * HOUR;
const FURTHEST_EAST = 13 * HOUR;
/** number of the latest answered doses that `clockAhead` compares with the week days of a schedule */
const LATEST_ANSWERS = 20;
/** time differences that `clockAhead` tries, in milliseconds: 0, one hour ahead, one hour behind, two hours ahead and
 *  so on */
const differences = Array.from({ length: 27 }, (_, index) => HOUR * (index % 2 ? 1 : -1) * Math.ceil(index / 2));
/** If the time difference between two places is known, only summer time can have changed it since, by two hours at most.
 *  So only this many entries of `differences` are tried then: 0, 1, -1, 2 and -2 hours. */
const SUMMER_TIMES = 5;

/** Guesses the time difference between here and the place where the schedule was made, in milliseconds. It is positive
 *  if the clocks there are ahead of ours. To find it, the function takes the latest doses that the patient has
 *  answered, and tries several time differences. It chooses the one that puts most of these doses on a week day of the
 *  schedule. */
export function clockAhead(item: Schedule): number {
  const { recurrence } = item;
  // Only schedules with week days need the guess: when it is Monday, 6:00 in Sofia, it is still Sunday in New York, so
  // a dose for Mondays would seem to be on the wrong day. The other schedules don't use the day of the week.
  if (!isRecurring(recurrence) || !goesByWeekDay(recurrence)) return 0;
  const known = aheadByEnd(recurrence);
  const answered = latestAnswers(item);
  // `known` is the time difference on the last day of the schedule. On the days of the answered doses, it may have been
  // up to two hours more or less, because of summer time. The first entries of `differences` are these small
  // deviations, so only they are tried.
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

/** Returns the planned times of the latest answered doses. */
function latestAnswers({ pastTimes = [], scheduledTimes = [] }: Schedule): number[] {
  // If the patient takes the medicine at 8:00 and at 20:00, `firsts` contains the date and time of the first dose at
  // 8:00 and of the first dose at 20:00.
  const firsts = scheduledTimes.map((time) => Date.parse(time));
  const answers = pastTimes.slice(-LATEST_ANSWERS).map(({ assignedDate }) => Date.parse(assignedDate));
  // Leaves out the doses of an earlier schedule, because that schedule may have had other week days. In the first 24
  // hours after the present schedule began, a dose may still belong to the earlier one. Such a dose only counts if its
  // time is in `firsts`.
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

/** `end` is the end of a day in another time zone. Returns the nearest end of a day in the device's time zone. */
const nearestEndOfDay = (end: Date): IsoDate => endOfDay(new Date(end.getTime() - DAY / 2)).toISOString();

export function endOfDay(day: Date): Date {
  const end = new Date(day);
  end.setHours(23, 59, 59, 999);
  return end;
}

const goesByWeekDay = ({ dailyType, patternType }: TreatmentRecurrence): boolean =>
  patternType === 2 || dailyType === 2;

/** Guesses the time difference to the place where the schedule was made: `endBy` is usually midnight there. */
function aheadByEnd({ endBy }: TreatmentRecurrence): number | undefined {
  const end = parseDate(endBy);
  // Rounds up to the next full second. This is midnight, because the end of a day is stored as 23:59:59.999 or as
  // 23:59:59.000.
  const midnight = Math.ceil((Number(end) + 1) / 1000) * 1000;
  // Time zones differ from UTC by whole quarters of an hour. If `midnight` isn't at such a quarter, it is no midnight
  // in any time zone. Then `endBy` wasn't stored as the end of a day, and doesn't tell the time zone.
  if (!end || midnight % (HOUR / 4)) return undefined;
  const offset = DAY - (midnight % DAY);
  const here = -end.getTimezoneOffset() * 60_000;
  // Midnight comes at the same moment in a place 14 hours ahead of UTC and in one 10 hours behind it, so an `offset` of
  // 14 hours can mean either. This code assumes the second, which is Hawaii, because only a few small islands are 14
  // hours ahead.
  return (offset > FURTHEST_EAST ? offset - DAY : offset) - here;
}
