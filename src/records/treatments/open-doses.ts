import type { TreatmentPastTime } from '../model/treatment';
import { isRecurring, type Schedule } from './schedule';

/** Summer time begins and ends on other days elsewhere, and in the south it is winter. */
const MOST_BETWEEN_PLACES = 2 * 3_600_000;
/** Nowhere is it less than that. */
const SUMMER_TIME = 1_800_000;

export type DoseAnswers = (TreatmentPastTime | undefined)[];

/** Gives each dose of a schedule its answer, if there is one. `times` are all of them, the earliest first.
 *
 *  An answer names the instant of its dose. Only where the clocks are changed on other days it is an hour or two off, and
 *  belongs to the nearest dose without an answer. The first dose of each hour is the same instant everywhere: near it, such an
 *  answer is one to the schedule before. */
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
    // It belongs to the schedule before. The texts are in the order of their times: of ten years only the last part is read.
    if (answer.assignedDate < first) continue;
    const time = Date.parse(answer.assignedDate);
    // Most answers follow the order of the doses.
    if (times[next] !== time) next = firstAfter(times, time - 1);
    if (times[next] !== time) elsewhere.push(answer);
    // Two at one minute need two answers.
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

/** Of doses close together the answers move up: each of them belongs to one, and so the next one gives way. */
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
