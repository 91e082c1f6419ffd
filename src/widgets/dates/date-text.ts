import { scheduledDatesHelper as dates, formatDate, texts } from '../../localization';

export type DatePickerType = 'date' | 'time' | 'datetime-local';

/** Returns a date pattern. `format` is a pattern, or the name of one, such as "FORMAT7". If it is empty, returns the
 *  default pattern. */
export const readFormat = (format: string): string =>
  (format.startsWith('FORMAT') ? dates[format as 'FORMAT7'] : format) || texts._defaultDateFormat;

/** Returns the pattern for a field's text. If no format is given for a time, returns the default pattern for times. */
function displayFormat(type: DatePickerType, format: string): string {
  const chosen = readFormat(format);
  return type === 'time' && chosen === texts._defaultDateFormat ? texts._defaultTimeFormat : chosen;
}

export const fieldText = (date: Date | null, type: DatePickerType, format: string): string =>
  date ? formatDate(date, displayFormat(type, format)) : texts.dateNotSet;

/** Returns a date as people say it: "Today", "Yesterday 14:05", and any other day as a date. */
export function friendlyText(date: Date | null, type: DatePickerType, format: string): string {
  const day = date && type !== 'time' && dayName(date);
  if (!day) return fieldText(date, type, format);
  return type === 'datetime-local' ? `${day} ${formatDate(date, texts._defaultTimeFormat)}` : day;
}

function dayName(date: Date): string | undefined {
  if (dates.isToday(date)) return texts.today;
  return dates.areDatesInSameDay(date, dates.getYesterday()) ? texts.yesterday : undefined;
}

const inputFormats = { date: 'yyyy-MM-dd', time: 'HH:mm', 'datetime-local': 'yyyy-MM-ddTHH:mm' };

/** Returns a date as the text that a browser's own date or time input needs. */
export const toInput = (date: Date | null, type: DatePickerType): string =>
  date ? formatDate(date, inputFormats[type]) : '';

const FURTHEST = 50;

/** Corrects a year that was typed with two digits, because browsers read "26" as the year 26 and not as 2026. */
const inOurTime = (text: string): string =>
  text.replace(/^00(\d\d)/, (_, year: string) => {
    const isPast = 2000 + Number(year) > new Date().getFullYear() + FURTHEST;
    return `${isPast ? 19 : 20}${year}`;
  });

/** Parses the text of a browser's date or time input. A time gets the day of `before`. */
export function fromInput(text: string, type: DatePickerType, before: Date | null): Date | null {
  if (type === 'time') return new Date(`${toInput(before ?? new Date(), 'date')}T${text || '00:00'}`);
  if (!text) return null;
  const day = inOurTime(text);
  // A date without a time must be the same day in every time zone.
  return type === 'date' ? dates.getDayInAllZones(new Date(`${day}T00:00`)) : new Date(day);
}
