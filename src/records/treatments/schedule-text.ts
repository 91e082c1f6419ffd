import { format, formatDate, parseDate, scheduledDatesHelper, texts } from '../../localization';
import type { IsoDate } from '../../shell/requests/wire-types';
import type { TreatmentRecurrence } from '../model/treatment';
import { isRecurring, type Schedule } from './schedule';
import { readHere } from './schedule-place';

/** Returns a recurrence as text, such as "Every week on Monday, Wednesday at 09:00, 21:00". With the prefix "Repeat",
 *  the text is "Repeat every week on …". */
export function formatRecurrence(
  { dailyType, days, patternType, weeklyDays, weeks }: TreatmentRecurrence,
  times: readonly (Date | IsoDate)[],
  prefix = '',
): string {
  // Only the first letter becomes lower-case, because German nouns keep their capitals.
  const after = (text: string) => (prefix ? `${prefix} ${text[0]!.toLowerCase()}${text.slice(1)}` : text);
  const inOrder = times.map((time) => parseDate(time)!).sort(byHour);
  const hours = ` ${texts.atForHours} ${inOrder.map(scheduledDatesHelper.formatTime).join(', ')}`;
  if (patternType === 1 && dailyType === 2) return after(texts.everyWeekday + hours);
  if (patternType === 1) return after(interval(days, texts.dayEvery, texts.daysEvery)) + hours;
  // A weekly schedule that was stored without any day has no doses, so the text says "Not available".
  const names = weeklyDays.map((day) => texts._weekDays[day]).join(', ') || texts.notAvailable;
  const on = texts.onForWeekdays ? ` ${texts.onForWeekdays} ` : ', ';
  return after(interval(weeks, texts.weekEvery, texts.weeksEvery)) + on + names + hours;
}

/** Compares two dates by time of day only. A schedule stores each of its hours as a date, and these dates can be on
 *  different days. */
export const byHour = (one: Date, other: Date): number =>
  one.getHours() - other.getHours() || one.getMinutes() - other.getMinutes();

const interval = (count: number, single: string, several: string): string =>
  count >= 2 ? format(several, count) : single;

const dateAndTime = (date: IsoDate): string => formatDate(parseDate(date)!, scheduledDatesHelper.FORMAT5);

/** Returns one line of text: the recurrence of an item, or its first date and the number of further dates. */
export function getScheduledDatesText(item: Schedule, prefix?: string): string {
  const { scheduledTimes = [] } = item;
  const recurrence = readHere(item);
  if (isRecurring(recurrence)) return formatRecurrence(recurrence, scheduledTimes, prefix);
  const [first, ...others] = scheduledTimes;
  if (!first) return texts.noDates;
  const more = others.length > 1 ? texts.moreDates : texts.moreDate;
  return dateAndTime(first) + (others.length ? `\u00a0\u00a0+${others.length}${more}` : '');
}

/** Returns the full text of a schedule: every single date, or the recurrence with its hours and its end. */
export function describeDates({ recurrence, scheduledTimes = [] }: Schedule): string {
  if (!isRecurring(recurrence)) return scheduledTimes.map(dateAndTime).join('\n');
  const { endAfter, endBy, rangeType } = recurrence;
  const end =
    rangeType === 1
      ? `${texts.endAfter}: ${endAfter}`
      : `${texts.endBy}: ${formatDate(parseDate(endBy)!, scheduledDatesHelper.FORMAT1)}`;
  return `${formatRecurrence(recurrence, scheduledTimes)}\n${end}`;
}

/** Returns the first two lines. If there are more, a third line says how many, such as "+3 more dates". */
export function firstLines(lines: readonly string[], [more, severalMore]: [string, string]): string {
  if (!lines.length) return texts.notAvailable;
  const left = lines.length - 2;
  const rest = left > 0 ? [`+${left} ${(left > 1 ? severalMore : more).trim()}`] : [];
  return [...lines.slice(0, 2), ...rest].join('\n');
}

export const datesInLines = (dates: readonly IsoDate[]): string =>
  firstLines(dates.map(dateAndTime), [texts.moreDate, texts.moreDates]);
