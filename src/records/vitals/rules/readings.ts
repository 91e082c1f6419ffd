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

export const historyOf = ({ history }: Vital, record: PatientProfile): HistoryEntry[] =>
  (record[history] ?? []) as HistoryEntry[];

/** What was measured, oldest first. A history holds the value that each change replaced: what was entered at its time
 *  stands in the entry after it, and the latest in the record itself. */
export function readingsOf(vital: Vital, record: PatientProfile, history = historyOf(vital, record)): Reading[] {
  return history.map(({ dateChanged }, index) => {
    const next = history[index + 1];
    const values = next ? vital.replaced(next) : vital.current(record);
    return { time: parseDate(dateChanged)!.getTime(), values: shownValues(vital, values, record) };
  });
}
