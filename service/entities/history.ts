import { isDeepStrictEqual } from 'node:util';
import type { Entity } from '../world';
import type { Fields } from './fields';

type Entry = Fields & { dateChanged: string };

/** A field whose replaced values are kept in a list of the same record, oldest first. */
export interface History {
  field: string;
  list: string;
  /** Corrections within this time (ms) of the last entry add none. */
  pause: number;
  entry(oldValue: unknown): Fields;
}

const LONGEST = 1000;

const entry = (oldValue: unknown): Fields => ({ oldValue });

export const textHistory = (field: string, list: string): History => ({ field, list, pause: 0, entry });

export const vitalHistory = (field: string, list: string): History => ({ field, list, pause: 300_000, entry });

export const pressureHistory: History = {
  ...vitalHistory('bloodPressure', 'oldBloodPressures'),
  entry(oldValue) {
    const { systolic, diastolic } = oldValue as Fields;
    return { oldSystolic: systolic, oldDiastolic: diastolic };
  },
};

/** Keeps the values that `fields` are about to replace. */
export function keepOldValues(histories: History[], record: Entity, fields: Fields, time: string): void {
  for (const { field, list, pause, entry } of histories) {
    const oldValue = record[field];
    if (!(field in fields) || oldValue === undefined || oldValue === null) continue;
    if (isDeepStrictEqual(oldValue, fields[field])) continue;
    const entries = (record[list] ?? []) as Entry[];
    const last = entries.at(-1);
    if (last && Date.parse(time) - Date.parse(last.dateChanged) < pause) continue;
    record[list] = [...entries, { ...entry(oldValue), dateChanged: time }].slice(-LONGEST);
  }
}
