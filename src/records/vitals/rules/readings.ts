import { parseDate } from '../../../localization';
import type { PatientProfile } from '../../../profile';
import type { Replaced, Values, Vital } from '../model/vital';
import { shownValues } from '../model/vitals';

/** An entry of a history: the value that was replaced, and when. */
export type HistoryEntry = Replaced & { dateChanged: string };

export interface Reading {
  /** milliseconds */
  time: number;
  /** as the person sees them */
  values: Values;
}

/** One change of the record. */
export interface Change extends Reading {
  /** what had held until then */
  before: Values;
}

export const historyOf = ({ history }: Vital, record: PatientProfile): HistoryEntry[] =>
  (record[history] ?? []) as HistoryEntry[];

const DAY = 86_400_000;

/** The part of a history that a period since `start` needs, with the change before it: an old phone takes its time for years
 *  of readings. Averages and limits reach back up to a day further than the chart. */
export function recentOf(history: HistoryEntry[], start: Date): HistoryEntry[] {
  const oldest = start.getTime() - DAY;
  const first = history.findIndex(({ dateChanged }) => Date.parse(dateChanged) >= oldest);
  return history.slice(Math.max(0, (first < 0 ? history.length : first) - 1));
}

/** What was measured, oldest first. A history holds the value that each change replaced: what was entered at its time
 *  stands in the entry after it, and the latest in the record itself. */
export function readingsOf(vital: Vital, record: PatientProfile, history: HistoryEntry[]): Change[] {
  const current = shownValues(vital, vital.current(record), record);
  const replaced = history.map((entry) => shownValues(vital, vital.replaced(entry), record));
  return history.map(({ dateChanged }, index) => ({
    time: parseDate(dateChanged)!.getTime(),
    before: replaced[index]!,
    values: replaced[index + 1] ?? current,
  }));
}
