import type { PatientProfile } from '../../src/profile';
import { historyAfter } from '../../src/profile/model/value-history';
import type { Entity } from '../world';
import type { Fields } from './fields';

/** Returns the record's lists of former values. Each list ends with the value that `fields` will replace. */
export type KeepOldValues = (record: Entity, fields: Fields, time: string) => Fields;

/** Returns a function that keeps the former values of some fields, the oldest first. `lists` contains the name of the
 *  list for each field. */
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

/** Returns the history of each vital sign that gets a new value, with the old value added. The application shows the
 *  same history before the service has replied. That is why this function uses the application's own code. */
export const keepReadings: KeepOldValues = (record, fields, time) => {
  const after = (field: string) =>
    historyAfter(record as PatientProfile, field, record[field], new Date(time), Number.POSITIVE_INFINITY);
  const histories = Object.keys(fields).flatMap((field) => after(field) ?? []);
  return Object.fromEntries(histories.map(({ entries, key }) => [key, entries]));
};
