import { texts } from '../texts';
import { calendar } from './calendar';

const formatters = new Map<string, Intl.DateTimeFormat>();

/** Making one costs more than a whole list of dates. They would keep the zone in which they were made, so they read
 *  everything in UTC. */
function inLanguage(options: Intl.DateTimeFormatOptions): Intl.DateTimeFormat {
  const key = texts._language + JSON.stringify(options);
  const formatter = formatters.get(key) ?? new Intl.DateTimeFormat(texts._language, { ...options, timeZone: 'UTC' });
  formatters.set(key, formatter);
  return formatter;
}

/** Names of the week days in the page's language, Sunday first. */
export const weekDays = (width: 'long' | 'short'): string[] =>
  // The year 2023 began with a Sunday.
  [1, 2, 3, 4, 5, 6, 7].map((day) => inLanguage({ weekday: width }).format(Date.UTC(2023, 0, day)));

function part(date: Date, type: Intl.DateTimeFormatPartTypes, options: Intl.DateTimeFormatOptions): string {
  return (
    inLanguage(options)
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
  // Browsers write short Bulgarian months as numbers.
  MMM: (date) => texts.months[date.getMonth()] ?? '',
  // Some languages inflect the month after a day.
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
// Some formats that scripts of editions know are written in capitals.
Object.assign(fields, { D: fields.d, DD: fields.dd, YY: fields.yy, YYYY: fields.yyyy, A: fields.tt });

const TOKENS = /"([^"]*)"|'([^']*)'|d{1,4}|M{1,4}|y{4}|yy|hh?|HH?|mm?|ss?|tt|DD?|YYYY|YY|A/g;

/** What stands before and after the name of a month, between its day and the year. Patterns have it as English has. */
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

/** Writes a date as a pattern says, such as "ddd, d MMM yyyy 'at' H:mm", with the names of the page's language and in its
 *  way. Words in quotation marks and all other characters stand for themselves. */
export function formatDate(date: Date, pattern: string): string {
  // Whoever draws it draws it anew in another zone.
  void calendar.zone;
  // In Chromium a date that was read before a flight may keep its old day and hour.
  const here = new Date(date);
  // What a record holds may be no date.
  if (Number.isNaN(here.getTime())) return '';
  return inOwnWay(pattern).replace(TOKENS, (token, inDouble?: string, inSingle?: string) =>
    String(fields[token]?.(here, pattern) ?? inDouble ?? inSingle),
  );
}
