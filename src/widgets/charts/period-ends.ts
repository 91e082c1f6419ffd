import { formatDate, scheduledDatesHelper } from '../../localization';
import type { ChartPeriod } from './chart';

/** What stands below a chart at either end, line by line: days, or the hours of one. */
export function periodEnds({ end, start }: ChartPeriod): [string[], string[]] {
  const { areDatesInSameDay, FORMAT2, formatTime } = scheduledDatesHelper;
  if (areDatesInSameDay(start, end)) return [[formatTime(start)], [formatTime(end)]];
  const isOneYear = start.getFullYear() === end.getFullYear();
  const write = (date: Date) => [formatDate(date, FORMAT2), ...(isOneYear ? [] : [String(date.getFullYear())])];
  return [write(start), write(end)];
}
