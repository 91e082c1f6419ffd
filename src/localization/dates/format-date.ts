import { texts } from '../texts';
import { calendar } from './calendar';

const formatters = new Map<string, Intl.DateTimeFormat>();

function inLanguage(options: Intl.DateTimeFormatOptions): Intl.DateTimeFormat {
  const key = texts._language + JSON.stringify(options);
  // A formatter keeps the time zone that the device had when it was made. As formatters are kept for reuse, they would
  // show times in the old zone after the user has travelled. They therefore always use UTC, and callers pass a date
  // whose UTC fields contain the local date and time.
  const formatter = formatters.get(key) ?? new Intl.DateTimeFormat(texts._language, { ...options, timeZone: 'UTC' });
  formatters.set(key, formatter);
  return formatter;
}

/** Returns the names of the weekdays in the page's language, Sunday first. */
export const weekDays = (width: 'long' | 'short'): string[] =>
  // 1 January 2023 was a Sunday.
  [1, 2, 3, 4, 5, 6, 7].map((day) => inLanguage({ weekday: width }).format(Date.UTC(2023, 0, day)));

function part(date: Date, type: Intl.DateTimeFormatPartTypes, options: Intl.DateTimeFormatOptions): string {
  return (
    inLanguage(options)
      // The formatters use UTC, so the local time is passed as if it were UTC.
      .formatToParts(date.getTime() - date.getTimezoneOffset() * 60_000)
      .find((found) => found.type === type)?.value ?? ''
  );
}

const twoDigits = (value: number) => String(value).padStart(2, '0');
const hour12 = (date: Date) => date.getHours() % 12 || 12;
const dayPeriod = (date: Date) => part(date, 'dayPeriod', { hour: 'numeric', hour12: true });

const fields: Record<string, (date: Date, pattern: string) => string | number> = {
  d: (date) => date.getDate(),
  dd: (date) => twoDigits(date.getDate()),
  ddd: (date) => part(date, 'weekday', { weekday: 'short' }),
  dddd: (date) => part(date, 'weekday', { weekday: 'long' }),
  M: (date) => date.getMonth() + 1,
  MM: (date) => twoDigits(date.getMonth() + 1),
  // Browsers write short Bulgarian months as numbers, so the names come from our own texts.
  MMM: (date) => texts.months[date.getMonth()] ?? '',
  // In some languages, the name of a month has another form when it follows a day. So if the pattern contains a day,
  // the browser is asked to format the day and the month together, and only the month is taken from the result.
  MMMM: (date, pattern) => part(date, 'month', { month: 'long', day: /\bd/i.test(pattern) ? 'numeric' : undefined }),
  yy: (date) => twoDigits(date.getFullYear() % 100),
  yyyy: (date) => String(date.getFullYear()).padStart(4, '0'),
  h: hour12,
  hh: (date) => twoDigits(hour12(date)),
  H: (date) => date.getHours(),
  HH: (date) => twoDigits(date.getHours()),
  m: (date) => date.getMinutes(),
  mm: (date) => twoDigits(date.getMinutes()),
  s: (date) => date.getSeconds(),
  ss: (date) => twoDigits(date.getSeconds()),
  tt: dayPeriod,
};
// Adds formats in capital letters, such as "DD.MM.YYYY", because some scripts of clinics use them.
Object.assign(fields, { D: fields.d, DD: fields.dd, YY: fields.yy, YYYY: fields.yyyy, A: fields.tt });

const TOKENS = /"([^"]*)"|'([^']*)'|d{1,4}|M{1,4}|y{4}|yy|hh?|HH?|mm?|ss?|tt|DD?|YYYY|YY|A/g;

/** Separators before and after a month that stands between day and year, by language. They replace the English
 *  separators in the patterns. */
const aroundMonth: Record<string, [string, string]> = {
  bg: [' ', ' '],
  de: ['. ', ' '],
  es: [' "de" ', ' "de" '],
  pl: [' ', ' '],
};

function inOwnWay(pattern: string): string {
  const around = aroundMonth[texts._language];
  if (!around) return pattern;
  return pattern.replace(/\b(dd?|DD?) (?=MMM)/g, `$1${around[0]}`).replace(/(MMM),? (?=yyyy|YYYY)/g, `$1${around[1]}`);
}

/** Formats a date by a pattern such as "ddd, d MMM yyyy 'at' H:mm". Words in quotation marks aren't replaced. */
export function formatDate(date: Date, pattern: string): string {
  // Reading the zone makes Vue render the caller again when the zone changes.
  void calendar.zone;
  // The date is copied, because Chromium may cache the day and hour of a date. After a change of the time zone, the old
  // object would then give wrong values.
  const here = new Date(date);
  // A record may contain an invalid date.
  if (Number.isNaN(here.getTime())) return '';
  return inOwnWay(pattern).replace(TOKENS, (token, inDouble?: string, inSingle?: string) =>
    String(fields[token]?.(here, pattern) ?? inDouble ?? inSingle),
  );
}
