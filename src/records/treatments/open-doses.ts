import type { TreatmentPastTime } from '../model/treatment';
import { isRecurring, type Schedule } from './schedule';

/** Largest difference, in milliseconds, between the times that are calculated for the same dose before and after a
 *  flight to another country.
 *
 *  The time zones themselves make no difference, because each dose is a fixed number of days after the moment of the
 *  first dose, wherever the device is. Only summer time does: when it begins or ends where the device is, the later
 *  doses are moved by an hour, to stay at the same hour on the clock. The other country may change its clocks on
 *  another day or not at all. That makes at most one hour for the country of departure and one for the country of
 *  arrival. */
const MOST_BETWEEN_PLACES = 2 * 3_600_000;
/** Smallest step in milliseconds by which any country changes its clocks. */
const SUMMER_TIME = 1_800_000;

export type DoseAnswers = (TreatmentPastTime | undefined)[];

/** Returns the patient's answer about each dose, or undefined for an open dose. `times`: sorted times of all doses. */
export function findAnswers(
  times: readonly number[],
  { pastTimes = [], recurrence, scheduledTimes = [] }: Schedule,
): DoseAnswers {
  const answers: DoseAnswers = times.map(() => undefined);
  if (!times.length) return answers;
  const first = [...scheduledTimes].sort()[0]!;
  /** answers whose time isn't in `times`, for example because the patient was in another country */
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

/** After a flight to another country, a dose can be an hour or two earlier or later than before, because summer time
 *  begins on another day there. The patient's answer about the dose is still stored with the old `time`. Returns the
 *  index of the nearest dose that has no answer yet, or undefined if none is close enough. */
function nearestOpen(
  times: readonly number[],
  answers: DoseAnswers,
  time: number,
  firsts: ReadonlySet<number>,
): number | undefined {
  const next = firstAfter(times, time);
  const found = [-1, 1].flatMap((step) => {
    let last = time;
    // The loop goes from dose to dose, and looks for the open dose that was at `time` before the flight. It stops at a
    // time in `firsts`: these are the stored times of the first dose at each hour of the schedule. They don't change on
    // a flight, so a dose at such a time can't be the one that was at `time`.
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
