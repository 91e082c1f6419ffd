import { parseDate } from '../../localization';

/** Null for what is missing or no date. */
export function readDate(value: Date | string | null | undefined): Date | null {
  const date = parseDate(value);
  return date && !Number.isNaN(date.getTime()) ? date : null;
}
