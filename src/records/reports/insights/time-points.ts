import type { Condition, Symptom } from '../../model/condition';

/** Shortest time between two points of the chart, in milliseconds. Changes that are closer together share one point. */
const CLOSE = 300_000;

/** Condition or symptom, with its severities over time. */
export type Observed = Pick<
  Condition | Symptom,
  'name' | 'severity' | 'dateCreated' | 'dateCompleted' | 'oldNames' | 'oldSeverities'
>;

export interface TimePoint {
  time: number;
  /** times of all changes that share this point */
  instants: number[];
}

const instantsOf = ({ dateCompleted, dateCreated, oldSeverities = [] }: Observed): number[] =>
  [dateCreated, ...oldSeverities.map(({ dateChanged }) => dateChanged), ...(dateCompleted ? [dateCompleted] : [])].map(
    Date.parse,
  );

/** Returns the times at which a condition or symptom began, changed or ended. Times close together share a point. */
export function timePoints(entities: readonly Observed[]): TimePoint[] {
  const instants = [...new Set(entities.flatMap(instantsOf))].sort((one, other) => one - other);
  const points: TimePoint[] = [];
  for (const time of instants) {
    const last = points.at(-1);
    if (last && time - last.time < CLOSE) Object.assign(last, { time, instants: [...last.instants, time] });
    else points.push({ time, instants: [time] });
  }
  return points;
}
