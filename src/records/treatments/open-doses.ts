import type { TreatmentPastTime } from '../model/treatment';
import { isRecurring, type Schedule } from './schedule';

/** Longest time in milliseconds by which a flight to another country can move a dose. It is two hours, because one
 *  country may have put its clocks forward since the first dose, and the other country may have put them back. */
const MOST_BETWEEN_PLACES = 2 * 3_600_000;
/** Smallest step in milliseconds by which any country changes its clocks. */
const SUMMER_TIME = 1_800_000;

export type DoseAnswers = (TreatmentPastTime | undefined)[];

/** Returns the patient's answer about each dose of a schedule, or undefined for an open dose. `times`: times of all
 *  doses, the earliest first.
 *
 *  An answer contains the planned time of its dose. If the patient has answered in another country, this time can
 *  differ from `times` by up to two hours, because the clocks there are changed on other days. `nearestOpen` then finds
 *  the dose. */
export function findAnswers(
  times: readonly number[],
  { pastTimes = [], recurrence, scheduledTimes = [] }: Schedule,
): DoseAnswers {
  const answers: DoseAnswers = times.map(() => undefined);
  if (!times.length) return answers;
  const first = [...scheduledTimes].sort()[0]!;
  const elsewhere: TreatmentPastTime[] = [];
  let next = 0;
  for (const answer of pastTimes) {
    // Answers with a time before the first dose belong to an earlier schedule. The times are compared as texts, because
    // parsing ten years of dates takes long.
    if (answer.assignedDate < first) continue;
    const time = Date.parse(answer.assignedDate);
    // Most answers are in the order of the doses, so only the others need a search.
    if (times[next] !== time) next = firstAfter(times, time - 1);
    if (times[next] !== time) elsewhere.push(answer);
    // Several doses can have the same time. In a recurring schedule, an answer counts for only one of them. Without a
    // recurrence, it counts for all of them.
    for (let isGiven = false; times[next] === time && !isGiven; next++) {
      isGiven = !answers[next] && isRecurring(recurrence);
      answers[next] ??= answer;
    }
  }
  if (!elsewhere.length || !isRecurring(recurrence)) return answers;
  const firsts = new Set(scheduledTimes.map((time) => Date.parse(time)));
  for (const answer of elsewhere.sort((one, other) => (one.assignedDate < other.assignedDate ? -1 : 1))) {
    const index = nearestOpen(times, answers, Date.parse(answer.assignedDate), firsts);
    if (index !== undefined) answers[index] = answer;
  }
  return answers;
}

/** Returns the index of the nearest open dose to which an answer from another country can belong. `time`: planned time
 *  of the dose in that country. The planned time here differs from `time` by a multiple of `SUMMER_TIME`.
 *
 *  `firsts`: times in the schedule's `scheduledTimes`. A dose at such a time has the same time in every country, so the
 *  search ends there. It also ends at a gap that is longer than `MOST_BETWEEN_PLACES`. */
function nearestOpen(
  times: readonly number[],
  answers: DoseAnswers,
  time: number,
  firsts: ReadonlySet<number>,
): number | undefined {
  const next = firstAfter(times, time);
  const found = [-1, 1].flatMap((step) => {
    let last = time;
    for (
      let index = step < 0 ? next - 1 : next;
      Math.abs((times[index] ?? Number.NaN) - last) <= MOST_BETWEEN_PLACES && !firsts.has(times[index]!);
      index += step
    ) {
      if (!answers[index] && (times[index]! - time) % SUMMER_TIME === 0) return index;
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
