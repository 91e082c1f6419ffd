const DAY = 86_400_000;

/** The clock's time as if there were no zones: days of it are always 24 hours long. */
const clockTime = (date: Date) => date.getTime() - date.getTimezoneOffset() * 60_000;

/** Whole days from one moment to another, as the calendar and the clock count them. */
export const wholeDays = (from: Date, to: Date): number => Math.trunc((clockTime(to) - clockTime(from)) / DAY);

/** A number for each day of the calendar. */
export const dayNumber = (date: Date): number => Math.floor(clockTime(date) / DAY);

export const dayAfter = (date: Date, days: number): Date =>
  new Date(date.getFullYear(), date.getMonth(), date.getDate() + days);
