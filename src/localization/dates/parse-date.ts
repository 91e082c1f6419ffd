/** A text that names its zone. Browsers read the others differently, some as local time and some not at all. */
const WITH_ZONE = /(Z|GMT|UTC|[+-]\d\d:?\d\d)\s*(\(.*\))?$/i;

/** Reads the dates of the server, of the stores and of date inputs. A text without a zone counts as UTC, or as local
 *  time when `isLocal`. Nothing gives null; a text that is no date gives an invalid date. */
export function parseDate(value: Date | string | null | undefined, isLocal = false): Date | null {
  if (!value) return null;
  if (value instanceof Date) return new Date(value);
  // Dates were also stored as JSON texts.
  const text = String(value)
    .trim()
    .replace(/^"(.+)"$/, '$1');
  if (!isLocal && WITH_ZONE.test(text)) {
    const date = new Date(text);
    if (!Number.isNaN(date.getTime())) return date;
  }
  const groups = text.split(/\D/);
  const [year = Number.NaN, month = Number.NaN, day = Number.NaN] = groups.slice(0, 3).map(Number.parseFloat);
  const [hours = 0, minutes = 0, seconds = 0, milliseconds = 0] = groups.slice(3).map(Number);
  return isLocal
    ? new Date(year, month - 1, day, hours, minutes, seconds, milliseconds)
    : new Date(Date.UTC(year, month - 1, day, hours, minutes, seconds, milliseconds));
}

/** The same for what may hold anything, such as a stored text: what is no date counts as none. */
export function readDate(value: Date | string | null | undefined): Date | null {
  const date = parseDate(value);
  return date && !Number.isNaN(date.getTime()) ? date : null;
}
