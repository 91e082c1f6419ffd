import { formatDate, scheduledDatesHelper } from '../../localization';
import type { ChartPeriod } from './chart';

/** Returns the labels at both ends of a chart's period, each split into lines of text. The labels are dates, or times
 *  if the period is a single day. */
export function periodEnds({ end, start }: ChartPeriod): [string[], string[]] {
  const { areDatesInSameDay, FORMAT2, formatTime } = scheduledDatesHelper;
  if (areDatesInSameDay(start, end)) return [[formatTime(start)], [formatTime(end)]];
  const isOneYear = start.getFullYear() === end.getFullYear();
  const write = (date: Date) => [formatDate(date, FORMAT2), ...(isOneYear ? [] : [String(date.getFullYear())])];
  return [write(start), write(end)];
}
