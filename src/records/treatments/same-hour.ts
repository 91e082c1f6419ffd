import { calendar } from '../../localization';

const MINUTE = 60_000;
const DAY = 1440 * MINUTE;

/** The zone's difference on each day, counted in UTC; none on a day on which the clocks are changed. */
const differences = new Map<number, number | undefined>();
let zone = '';

/** So many days later at the same hour. A year of doses is a thousand of them for each medicine, and the browser takes long to
 *  make a date from its parts. */
export function sameHour(first: Date, days: number): number {
  const guess = first.getTime() + days * DAY;
  const difference = differenceAt(guess);
  if (difference !== undefined) {
    const time = guess + (difference - first.getTimezoneOffset()) * MINUTE;
    if (differenceAt(time) === difference) return time;
  }
  const date = new Date(first);
  return date.setDate(date.getDate() + days);
}

function differenceAt(time: number): number | undefined {
  if (zone !== calendar.zone) {
    differences.clear();
    zone = calendar.zone;
  }
  const day = Math.floor(time / DAY);
  if (!differences.has(day)) {
    const [start, end] = [day, day + 1].map((at) => new Date(at * DAY).getTimezoneOffset());
    differences.set(day, start === end ? start : undefined);
  }
  return differences.get(day);
}
