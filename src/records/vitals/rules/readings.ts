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

/** Returns only the part of a history that is needed for a period from `start` on. An old phone would take long to
 *  convert years of readings. The figures beside the chart also need the day before `start`, and the last change before
 *  that day. */
export function recentOf(history: HistoryEntry[], start: Date): HistoryEntry[] {
  const oldest = start.getTime() - DAY;
  const first = history.findIndex(({ dateChanged }) => Date.parse(dateChanged) >= oldest);
  return history.slice(Math.max(0, (first < 0 ? history.length : first) - 1));
}

/** Returns the readings, the oldest first. An entry of a history has the date of a change, but the value from before
 *  it. The new value is in the next entry, or in the record itself for the last change. */
export function readingsOf(vital: Vital, record: PatientProfile, history: HistoryEntry[]): Change[] {
  const current = shownValues(vital, vital.current(record), record);
  const replaced = history.map((entry) => shownValues(vital, vital.replaced(entry), record));
  return history.map(({ dateChanged }, index) => ({
    time: parseDate(dateChanged)!.getTime(),
    before: replaced[index]!,
    values: replaced[index + 1] ?? current,
  }));
}
