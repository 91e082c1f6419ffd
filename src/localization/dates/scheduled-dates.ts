import { config } from '../../config';
import { texts } from '../texts';
import { calendar } from './calendar';
import { formatDate } from './format-date';
import { parseDate } from './parse-date';

type DateOrText = Date | string | null | undefined;

/** Milliseconds by which summer time in New Zealand is ahead of UTC. `getDayBegunAt` doesn't support time zones that
 *  are further ahead. */
const EARLIEST_ZONE = 13 * 3_600_000;

/** Returns each format in two versions: with the month first, and with the day first. */
function dateFormats() {
  const time = texts._defaultTimeFormat;
  // The word is in quotation marks, because its letters could be taken for parts of the pattern.
  const at = `"${texts.atForHours}"`;
  return {
    FORMAT1: ['MMM d, yyyy', 'd MMM yyyy'],
    FORMAT2: ['MMM d', 'd MMM'],
    FORMAT3: ['MMM d, yyyy', 'd MMM, yyyy'],
    FORMAT4: ['MMM D YYYY', 'D MMM YYYY'],
    FORMAT5: ['MMM d, yyyy h:mm tt', 'd MMM yyyy HH:mm'],
    FORMAT6: ['MMM yyyy', 'MMM yyyy'],
    FORMAT7: ['MMM dd, yyyy', 'dd MMM yyyy'],
    FORMAT7_DATELIB: ['MMM DD, YYYY', 'DD MMM YYYY'],
    FORMAT8: ['MM.dd.yy', 'dd.MM.yy'],
    FORMAT9: ['ddd, MMM d, yyyy', 'ddd, d MMM yyyy'],
    FORMAT10: [`ddd, MMM d, yyyy ${at} h:mm tt`, `ddd, d MMM yyyy ${at} H:mm`],
    FORMAT11: [`MMM d, yyyy, ddd ${at} h:mm tt`, `d MMM yyyy, ddd ${at} H:mm`],
    FORMAT12: ['h:mm tt, MMM d ddd', 'HH:mm, d MMM ddd'],
    FORMAT13: [time, time],
  };
}

/** Returns the present time. Reading `calendar.day` makes Vue render the caller again after midnight. */
function today(): Date {
  void calendar.day;
  return calendar.now();
}

/** Days of the patient's calendar, and the formats for dates on all screens. */
export const scheduledDatesHelper = {
  // This adds no values, only the types of the formats. `initializeDateFormats` sets the formats themselves before the
  // first screen is rendered.
  ...({} as Record<keyof ReturnType<typeof dateFormats>, string>),

  /** Sets the formats. Must be called after the page's texts are installed, because some formats contain texts. */
  initializeDateFormats(): void {
    for (const [name, [monthFirst, dayFirst]] of Object.entries(dateFormats()))
      Object.assign(scheduledDatesHelper, { [name]: config.us_culture ? monthFirst : dayFirst });
  },

  setZeroTime(date: Date): void {
    date.setHours(0, 0, 0, 0);
  },

  getToday: (): Date => scheduledDatesHelper.getDateWithOffset(0),
  getTomorrow: (): Date => scheduledDatesHelper.getDateWithOffset(1),
  getYesterday: (): Date => scheduledDatesHelper.getDateWithOffset(-1),

  /** Returns the beginning of the day that is `days` after today. */
  getDateWithOffset(days: number): Date {
    const now = today();
    return new Date(now.getFullYear(), now.getMonth(), now.getDate() + days);
  },

  getFirstDayOfMonth(): Date {
    const now = today();
    return new Date(now.getFullYear(), now.getMonth(), 1);
  },

  /** Returns the present time without seconds. */
  getCurrentDate(): Date {
    const now = calendar.now();
    now.setSeconds(0, 0);
    return now;
  },

  areDatesInSameDay(a: DateOrText, b: DateOrText): boolean {
    const first = parseDate(a);
    return first !== null && first.toDateString() === parseDate(b)?.toDateString();
  },

  /** Returns 10:00 UTC, because this instant falls on the same day in nearly all time zones. */
  getDayInAllZones(day: Date): Date {
    const instant = new Date(Date.UTC(day.getFullYear(), day.getMonth(), day.getDate(), 10));
    // In the other time zones, returns `day` itself.
    return scheduledDatesHelper.areDatesInSameDay(instant, day) ? instant : day;
  },

  /** `midnight` is the moment at which a day began on some device. Returns 10:00 UTC on that day. */
  getDayBegunAt(midnight: Date): Date {
    // In UTC, that moment may still be on the day before. Adding 13 hours leads to the right day for all time zones
    // from UTC-10 (Hawaii) to UTC+13 (New Zealand).
    const day = new Date(midnight.getTime() + EARLIEST_ZONE);
    day.setUTCHours(10, 0, 0, 0);
    return day;
  },

  isToday: (date: DateOrText): boolean => scheduledDatesHelper.areDatesInSameDay(date, today()),

  /** Returns whether all dates are on the same day. */
  checkScheduledDates: (dates: DateOrText[]): boolean =>
    dates.every((date) => scheduledDatesHelper.areDatesInSameDay(date, dates[0])),

  formatLongDate(value: DateOrText): string {
    if (scheduledDatesHelper.isToday(value)) return texts.today;
    return write(value, scheduledDatesHelper.FORMAT7);
  },

  formatShortDate: (value: DateOrText): string => write(value, scheduledDatesHelper.FORMAT8),
  formatTime: (value: DateOrText): string => write(value, texts._defaultTimeFormat),
};

function write(value: DateOrText, format: string): string {
  const date = parseDate(value);
  return date ? formatDate(date, format) : '';
}
