import { calendar, formatDate, scheduledDatesHelper, texts } from '../../localization';

/** Returns a short date. It contains the year only if that isn't the current year. */
export function shortDate(date: Date | null): string {
  if (!date) return '';
  const isThisYear = date.getFullYear() === new Date(calendar.day).getFullYear();
  return formatDate(date, isThisYear ? scheduledDatesHelper.FORMAT2 : scheduledDatesHelper.FORMAT1);
}

export const longDate = (date: Date | null): string => (date ? formatDate(date, scheduledDatesHelper.FORMAT1) : '');

/** Returns a period as text. If `end` is undefined, the text says that the period still lasts. */
export const periodText = (start: Date | null, end?: Date | null): string =>
  `${shortDate(start)} - ${end === undefined ? texts.present : shortDate(end)}`;
