import { formatDate, scheduledDatesHelper } from '../../localization';
import type { ChartPeriod } from './chart';

/** What stands below a chart at either end: days, or the hours of one. */
export function periodEnds({ end, start }: ChartPeriod): [string, string] {
  const { areDatesInSameDay, FORMAT1, FORMAT2, formatTime } = scheduledDatesHelper;
  if (areDatesInSameDay(start, end)) return [formatTime(start), formatTime(end)];
  const pattern = start.getFullYear() === end.getFullYear() ? FORMAT2 : FORMAT1;
  return [formatDate(start, pattern), formatDate(end, pattern)];
}
