import { calendar, formatDate, scheduledDatesHelper, texts } from '../../localization';

/** Short while the year goes without saying. */
export function shortDate(date: Date | null): string {
  if (!date) return '';
  const isThisYear = date.getFullYear() === new Date(calendar.day).getFullYear();
  return formatDate(date, isThisYear ? scheduledDatesHelper.FORMAT2 : scheduledDatesHelper.FORMAT1);
}

export const longDate = (date: Date | null): string => (date ? formatDate(date, scheduledDatesHelper.FORMAT1) : '');

/** From when to when; without an end it still lasts. */
export const periodText = (start: Date | null, end?: Date | null): string =>
  `${shortDate(start)} - ${end === undefined ? texts.present : shortDate(end)}`;
