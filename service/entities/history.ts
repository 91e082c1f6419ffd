import type { PatientProfile } from '../../src/profile';
import { historyAfter } from '../../src/profile/model/value-history';
import type { Entity } from '../world';
import type { Fields } from './fields';

/** What a record keeps of the values that `fields` are about to replace. */
export type KeepOldValues = (record: Entity, fields: Fields, time: string) => Fields;

/** `lists` names where the former values of each field stand, oldest first. */
export const keepTexts =
  (lists: Record<string, string>): KeepOldValues =>
  (record, fields, dateChanged) =>
    Object.fromEntries(
      Object.entries(lists)
        .filter(([field]) => field in fields && record[field] != null && record[field] !== fields[field])
        .map(([field, list]) => [
          list,
          [...((record[list] as Fields[]) ?? []), { oldValue: record[field], dateChanged }],
        ]),
    );

/** By the rule of the application, which shows its own history until it reads the record anew. */
export const keepReadings: KeepOldValues = (record, fields, time) => {
  const after = (field: string) =>
    historyAfter(record as PatientProfile, field, record[field], new Date(time), Number.POSITIVE_INFINITY);
  const histories = Object.keys(fields).flatMap((field) => after(field) ?? []);
  return Object.fromEntries(histories.map(({ entries, key }) => [key, entries]));
};
