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
  /** The first value of all adds an entry as well, which tells when it came. */
  hasFirst?: boolean;
  entry(oldValue: unknown): Fields;
}

const entry = (oldValue: unknown): Fields => ({ oldValue });

export const textHistory = (field: string, list: string): History => ({ field, list, pause: 0, entry });

export const vitalHistory = (field: string, list: string): History => ({
  field,
  list,
  pause: 300_000,
  hasFirst: true,
  entry: (oldValue) => entry(oldValue ?? null),
});

export const pressureHistory: History = {
  ...vitalHistory('bloodPressure', 'oldBloodPressures'),
  entry(oldValue) {
    const { systolic, diastolic } = (oldValue ?? {}) as Fields;
    return { oldSystolic: systolic, oldDiastolic: diastolic };
  },
};

/** Keeps the values that `fields` are about to replace. */
export function keepOldValues(histories: History[], record: Entity, fields: Fields, time: string): void {
  for (const { entry, field, hasFirst, list, pause } of histories) {
    const oldValue = record[field] ?? null;
    if (!(field in fields) || (oldValue === null && !hasFirst)) continue;
    if (isDeepStrictEqual(oldValue, fields[field] ?? null)) continue;
    const entries = (record[list] ?? []) as Entry[];
    const last = entries.at(-1);
    if (last && pause && Date.parse(time) - Date.parse(last.dateChanged) <= pause) continue;
    record[list] = [...entries, { ...entry(oldValue), dateChanged: time }];
  }
}
