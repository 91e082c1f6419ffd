/**
 * Accepts whole numbers from 120 years ago through the current year; numeric text fails.
 */
const OLDEST = 120;

export function isBirthYear(year: unknown): boolean {
  const thisYear = new Date().getFullYear();
  return Number.isInteger(year) && (year as number) <= thisYear && (year as number) >= thisYear - OLDEST;
}
