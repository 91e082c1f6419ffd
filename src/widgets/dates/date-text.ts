import { scheduledDatesHelper as dates, formatDate, texts } from '../../localization';

export type DatePickerType = 'date' | 'time' | 'datetime-local';

/** A format that is given may name one of the application's, such as "FORMAT7". */
export const readFormat = (format: string): string =>
  (format.startsWith('FORMAT') ? dates[format as 'FORMAT7'] : format) || texts._defaultDateFormat;

/** The format of a field's text. */
function displayFormat(type: DatePickerType, format: string): string {
  const chosen = readFormat(format);
  return type === 'time' && chosen === texts._defaultDateFormat ? texts._defaultTimeFormat : chosen;
}

export const fieldText = (date: Date | null, type: DatePickerType, format: string): string =>
  date ? formatDate(date, displayFormat(type, format)) : texts.dateNotSet;

/** How people say it: "Today", "Yesterday 14:05", and every other day by its date. */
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

/** The text that a browser's own date or time input understands. */
export const toInput = (date: Date | null, type: DatePickerType): string =>
  date ? formatDate(date, inputFormats[type]) : '';

const FURTHEST = 50;

/** Browsers take a year that was typed as "26" for the year 26. */
const inOurTime = (text: string): string =>
  text.replace(/^00(\d\d)/, (_, year: string) => {
    const isPast = 2000 + Number(year) > new Date().getFullYear() + FURTHEST;
    return `${isPast ? 19 : 20}${year}`;
  });

/** Reads the text of such an input on the device's clock. A time belongs to the day of the value before it; without a
 *  text it is midnight. A day alone is the same day wherever it is read. */
export function fromInput(text: string, type: DatePickerType, before: Date | null): Date | null {
  if (type === 'time') return new Date(`${toInput(before ?? new Date(), 'date')}T${text || '00:00'}`);
  if (!text) return null;
  const day = inOurTime(text);
  return type === 'date' ? dates.getDayInAllZones(new Date(`${day}T00:00`)) : new Date(day);
}
