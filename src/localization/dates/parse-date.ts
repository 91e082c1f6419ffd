/** Time zone at the end of a date text. Without a time zone, browsers parse a text in different ways. */
const WITH_ZONE = /(Z|GMT|UTC|[+-]\d\d:?\d\d)\s*(\(.*\))?$/i;

/** Parses a date. A text without a time zone is read as UTC. With `isLocal`, every text is read as local time. */
export function parseDate(value: Date | string | null | undefined, isLocal = false): Date | null {
  if (!value) return null;
  if (value instanceof Date) return new Date(value);
  // Some dates were stored as JSON, so they are in quotation marks.
  const text = String(value)
    .trim()
    .replace(/^"(.+)"$/, '$1');
  if (!isLocal && WITH_ZONE.test(text)) {
    const date = new Date(text);
    if (!Number.isNaN(date.getTime())) return date;
  }
  const groups = text.split(/\D/);
  // If the text is no date, `NaN` makes the result an invalid date.
  const [year = Number.NaN, month = Number.NaN, day = Number.NaN] = groups.slice(0, 3).map(Number.parseFloat);
  const [hours = 0, minutes = 0, seconds = 0, milliseconds = 0] = groups.slice(3).map(Number);
  return isLocal
    ? new Date(year, month - 1, day, hours, minutes, seconds, milliseconds)
    : new Date(Date.UTC(year, month - 1, day, hours, minutes, seconds, milliseconds));
}

/** Parses a date from the server, from storage or from a date input. Returns null if there is no value, or if the date
 *  is invalid. */
export function readDate(value: Date | string | null | undefined): Date | null {
  const date = parseDate(value);
  return date && !Number.isNaN(date.getTime()) ? date : null;
}
