const DAY = 86_400_000;

/** Returns the local time in milliseconds, as if it were UTC. So each day has 24 hours, even if summer time begins or
 *  ends on it. */
const clockTime = (date: Date) => date.getTime() - date.getTimezoneOffset() * 60_000;

/** Returns the number of full days between two moments, by local time. */
export const wholeDays = (from: Date, to: Date): number => Math.trunc((clockTime(to) - clockTime(from)) / DAY);

/** Returns a number that rises by one with each local day. */
export const dayNumber = (date: Date): number => Math.floor(clockTime(date) / DAY);

export const dayAfter = (date: Date, days: number): Date =>
  new Date(date.getFullYear(), date.getMonth(), date.getDate() + days);
