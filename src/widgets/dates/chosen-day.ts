import { calendar, texts } from '../../localization';

export interface CalendarDay {
  day: number;
  /** 1 to 12 */
  month: number;
  year: number;
}

export interface DateControlValue {
  dateObj: CalendarDay | null;
  /** null while nothing is chosen */
  validationError: boolean | null;
}

/** What the three choices mean together. A choice that wasn't made is 0. */
export function readChosenDay({ day, month, year }: CalendarDay): DateControlValue {
  if (!day && !month && !year) return { dateObj: null, validationError: null };
  // The calendar carries on what a month doesn't have: 31 April becomes 1 May.
  const date = new Date(year, month - 1, day);
  const isReal = date.getFullYear() === year && date.getMonth() === month - 1 && date.getDate() === day;
  return isReal ? { dateObj: { day, month, year }, validationError: false } : { dateObj: null, validationError: true };
}

/** What is wrong with a day of birth. Nobody has to choose one. */
export function birthDateProblem({ dateObj, validationError }: Partial<DateControlValue>): string {
  if (validationError) return texts.clientFillValidBirthday;
  const isComing = dateObj && new Date(dateObj.year, dateObj.month - 1, dateObj.day) > calendar.now();
  return isComing ? texts.clientFillPastBirthday : '';
}

/** Years to choose from: a lifetime back, or what can be planned ahead. */
export const yearsToChoose = (onlyFuture: boolean, thisYear = new Date().getFullYear()): number[] =>
  onlyFuture
    ? Array.from({ length: 51 }, (_, years) => thisYear + years)
    : Array.from({ length: 121 }, (_, years) => thisYear - years);
