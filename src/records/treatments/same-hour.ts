import { calendar } from '../../localization';

const MINUTE = 60_000;
const DAY = 1440 * MINUTE;

/** Cache: offset of the time zone on each UTC day, in milliseconds. Null for a day on which the clocks are changed. */
const differences = new Map<number, number | null>();
let zone = '';

/** Returns a function that adds days to `first` and keeps the hour on the clock. Much faster than `setDate`. */
export function sameHour(first: Date): (days: number) => number {
  if (zone !== calendar.zone) {
    differences.clear();
    zone = calendar.zone;
  }
  const start = first.getTime();
  const atStart = differenceOf(first);
  return (days) => {
    const guess = start + days * DAY;
    const difference = differenceAt(guess);
    if (difference === atStart) return guess;
    if (difference !== null) {
      const time = guess + difference - atStart;
      if (differenceAt(time) === difference) return time;
    }
    const date = new Date(first);
    return date.setDate(date.getDate() + days);
  };
}

const differenceOf = (date: Date): number => date.getTimezoneOffset() * MINUTE;

function differenceAt(time: number): number | null {
  const day = Math.floor(time / DAY);
  let difference = differences.get(day);
  if (difference === undefined) {
    const [start, end] = [day, day + 1].map((at) => differenceOf(new Date(at * DAY)));
    difference = start === end ? start! : null;
    differences.set(day, difference);
  }
  return difference;
}
