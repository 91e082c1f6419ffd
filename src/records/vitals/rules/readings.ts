import { parseDate } from '../../../localization';
import type { PatientProfile } from '../../../profile';
import type { Replaced, Values, Vital } from '../model/vital';
import { shownValues } from '../model/vitals';

/** Entry of a history: a value, and the date on which a newer one replaced it. */
export type HistoryEntry = Replaced & { dateChanged: string };

export interface Reading {
  /** in milliseconds */
  time: number;
  /** in the unit that is shown */
  values: Values;
}

/** Change of a value in the record. */
export interface Change extends Reading {
  /** values before the change */
  before: Values;
}

export const historyOf = ({ history }: Vital, record: PatientProfile): HistoryEntry[] =>
  (record[history] ?? []) as HistoryEntry[];

const DAY = 86_400_000;

/** Leaves out old entries, because an old phone takes long to convert years of readings. */
export function recentOf(history: HistoryEntry[], start: Date): HistoryEntry[] {
  // The figures beside the chart also need the day before `start`.
  const oldest = start.getTime() - DAY;
  const first = history.findIndex(({ dateChanged }) => Date.parse(dateChanged) >= oldest);
  // Keeps one older entry too, because the chart begins with the value that was valid at `start`.
  return history.slice(Math.max(0, (first < 0 ? history.length : first) - 1));
}

/** Returns the changes of a vital sign, each with its time, the values before it and the values after it. An entry of
 *  the history contains only the time of a change and the values that were replaced. The new values are in the next
 *  entry or, for the last change, in the record. */
export function readingsOf(vital: Vital, record: PatientProfile, history: HistoryEntry[]): Change[] {
  const current = shownValues(vital, vital.current(record), record);
  const replaced = history.map((entry) => shownValues(vital, vital.replaced(entry), record));
  return history.map(({ dateChanged }, index) => ({
    time: parseDate(dateChanged)!.getTime(),
    before: replaced[index]!,
    values: replaced[index + 1] ?? current,
  }));
}
