import { config } from '../../config';
import { texts } from '../texts';
import { calendar } from './calendar';
import { formatDate } from './format-date';
import { parseDate } from './parse-date';

type DateOrText = Date | string | null | undefined;

/** Milliseconds by which New Zealand's summer time is ahead of UTC: no day begins earlier. */
const EARLIEST_ZONE = 13 * 3_600_000;

/** Each format with the month first and with the day first. */
function dateFormats() {
  const time = texts._defaultTimeFormat;
  // In quotation marks, since its letters could be read as fields.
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

/** Now, for whoever asks for its day: after midnight it is drawn anew. */
function today(): Date {
  void calendar.day;
  return calendar.now();
}

/** Days of the patient's calendar and the formats in which all screens write dates. */
export const scheduledDatesHelper = {
  // Set by initializeDateFormats; screens are drawn long after.
  ...({} as Record<keyof ReturnType<typeof dateFormats>, string>),

  /** Settles the formats for the life of the page, once its texts are there. */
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

  /** The beginning of the day so many days from today. */
  getDateWithOffset(days: number): Date {
    const now = today();
    return new Date(now.getFullYear(), now.getMonth(), now.getDate() + days);
  },

  getFirstDayOfMonth(): Date {
    const now = today();
    return new Date(now.getFullYear(), now.getMonth(), 1);
  },

  /** Now, to the minute. */
  getCurrentDate(): Date {
    const now = calendar.now();
    now.setSeconds(0, 0);
    return now;
  },

  areDatesInSameDay(a: DateOrText, b: DateOrText): boolean {
    const first = parseDate(a);
    return first !== null && first.toDateString() === parseDate(b)?.toDateString();
  },

  /** The instant that stands for a whole day where only a day was chosen: from Hawaii to New Zealand it lies on that day. */
  getDayInAllZones(day: Date): Date {
    const instant = new Date(Date.UTC(day.getFullYear(), day.getMonth(), day.getDate(), 10));
    return scheduledDatesHelper.areDatesInSameDay(instant, day) ? instant : day;
  },

  /** The same for a day of which only the beginning was stored, wherever between Hawaii and New Zealand that was. */
  getDayBegunAt(midnight: Date): Date {
    const day = new Date(midnight.getTime() + EARLIEST_ZONE);
    day.setUTCHours(10, 0, 0, 0);
    return day;
  },

  isToday: (date: DateOrText): boolean => scheduledDatesHelper.areDatesInSameDay(date, today()),

  /** Whether all dates fall on one day. */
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
