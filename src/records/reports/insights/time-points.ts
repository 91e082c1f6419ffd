import type { Condition, Symptom } from '../../model/condition';

/** Changes closer than this are one. */
const CLOSE = 300_000;

/** A condition or a symptom: what has a severity over time. */
export type Observed = Pick<
  Condition | Symptom,
  'name' | 'severity' | 'dateCreated' | 'dateCompleted' | 'oldNames' | 'oldSeverities'
>;

export interface TimePoint {
  time: number;
  /** all instants that it stands for */
  instants: number[];
}

const instantsOf = ({ dateCompleted, dateCreated, oldSeverities = [] }: Observed): number[] =>
  [dateCreated, ...oldSeverities.map(({ dateChanged }) => dateChanged), ...(dateCompleted ? [dateCompleted] : [])].map(
    Date.parse,
  );

/** When anything began, changed or ended. What follows closely is one point, at the last of its instants. */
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
