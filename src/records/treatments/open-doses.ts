import { isRecurring, type Schedule } from './schedule';

const HOUR = 3_600_000;
const DAY = 24 * HOUR;
/** Summer time begins and ends on other days elsewhere, and in the south it is winter. */
const MOST_BETWEEN_PLACES = 2 * HOUR;

/** Tells of each dose of a schedule whether it has no answer yet. `times` are all of them, the earliest first.
 *
 *  An answer whose instant is that of no dose was given elsewhere, and counts for the nearest one that is open. The first dose
 *  of each hour is the same instant everywhere: near it, such an answer is that of an hour which the patient has changed. */
export function findOpen(
  times: readonly number[],
  { pastTimes = [], recurrence, scheduledTimes = [] }: Schedule,
): boolean[] {
  const isOpen = times.map(() => true);
  if (!times.length) return isOpen;
  const first = [...scheduledTimes].sort()[0]!;
  const elsewhere: number[] = [];
  let next = 0;
  for (const { assignedDate } of pastTimes) {
    // It belongs to the schedule before. The texts are in the order of their times: of ten years only the last part is read.
    if (assignedDate < first) continue;
    const time = Date.parse(assignedDate);
    // Most answers follow the order of the doses.
    if (times[next] !== time) next = firstAfter(times, time - 1);
    if (times[next] !== time) elsewhere.push(time);
    // Two at one minute need two answers.
    for (let isAnswered = false; times[next] === time && !isAnswered; next++) {
      isAnswered = isOpen[next]! && isRecurring(recurrence);
      isOpen[next] = false;
    }
  }
  if (!elsewhere.length || !isRecurring(recurrence)) return isOpen;
  const reach = reachOf(times);
  const firsts = new Set(scheduledTimes.map((time) => Date.parse(time)));
  for (const time of elsewhere.sort((one, other) => one - other)) {
    const index = nearestOpen(times, isOpen, time, reach, firsts);
    if (index !== undefined) isOpen[index] = false;
  }
  return isOpen;
}

/** How far an answer may be from its dose. A weekly one that was moved from Monday to Tuesday is the same dose. */
function reachOf(times: readonly number[]): number {
  const gaps = times.slice(1).map((time, index) => time - times[index]!);
  const nearest = gaps.reduce((least, gap) => (gap ? Math.min(least, gap) : least), 7 * DAY);
  return Math.max(MOST_BETWEEN_PLACES, nearest / 4);
}

/** Of doses close together the answers move up: each of them belongs to one, and so the next one gives way. */
function nearestOpen(
  times: readonly number[],
  isOpen: boolean[],
  time: number,
  reach: number,
  firsts: ReadonlySet<number>,
): number | undefined {
  const next = firstAfter(times, time);
  const found = [-1, 1].flatMap((step) => {
    let last = time;
    for (
      let index = step < 0 ? next - 1 : next;
      Math.abs((times[index] ?? Number.NaN) - last) <= reach && !firsts.has(times[index]!);
      index += step
    ) {
      if (isOpen[index]) return index;
      last = times[index]!;
    }
    return [];
  });
  const distance = (index: number) => Math.abs(times[index]! - time);
  return found.sort((one, other) => distance(one) - distance(other))[0];
}

function firstAfter(times: readonly number[], time: number): number {
  let [low, high] = [0, times.length];
  while (low < high) {
    const middle = (low + high) >> 1;
    if (times[middle]! > time) high = middle;
    else low = middle + 1;
  }
  return low;
}
