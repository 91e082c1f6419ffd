import { calendar, texts } from '../../localization';

export interface CalendarDay {
  day: number;
  /** 1 to 12 */
  month: number;
  year: number;
}

export interface DateControlValue {
  dateObj: CalendarDay | null;
  /** true for an incomplete or impossible date, null while nothing is chosen */
  validationError: boolean | null;
}

/** Returns the date that results from the chosen day, month and year. A part that isn't chosen yet is 0. */
export function readChosenDay({ day, month, year }: CalendarDay): DateControlValue {
  if (!day && !month && !year) return { dateObj: null, validationError: null };
  // `Date` doesn't refuse impossible days: 31 April becomes 1 May.
  const date = new Date(year, month - 1, day);
  const isReal = date.getFullYear() === year && date.getMonth() === month - 1 && date.getDate() === day;
  return isReal ? { dateObj: { day, month, year }, validationError: false } : { dateObj: null, validationError: true };
}

/** Returns the error message for a date of birth. Returns an empty text if the date is valid, or if no date is
 *  chosen. */
export function birthDateProblem({ dateObj, validationError }: Partial<DateControlValue>): string {
  if (validationError) return texts.clientFillValidBirthday;
  const isComing = dateObj && new Date(dateObj.year, dateObj.month - 1, dateObj.day) > calendar.now();
  return isComing ? texts.clientFillPastBirthday : '';
}

/** Returns this year and the next 50 if `onlyFuture` is true, and otherwise this year and the last 120. */
export const yearsToChoose = (onlyFuture: boolean, thisYear = new Date().getFullYear()): number[] =>
  onlyFuture
    ? Array.from({ length: 51 }, (_, years) => thisYear + years)
    : Array.from({ length: 121 }, (_, years) => thisYear - years);
