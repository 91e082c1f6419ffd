import { CORRECTION_TIME, lastChange, type PatientProfile } from '../../../profile';
import { isSameRecord } from '../../../shell/storage/is-same-record';
import type { Measured } from '../../../shell/storage/keys';
import type { HealthMeasure } from './measures';

export type HealthField = HealthMeasure['field'];

/** The record dates a reading by when it comes: an older one would pass for today's. */
const OLDEST = 7 * 86_400_000;

/** When a reading of the phone may go into the record, in milliseconds. Never, if that has the same or something newer. */
export function storingTime(
  record: PatientProfile,
  field: HealthField,
  { stored, time, value }: NonNullable<Measured['waiting']> & Pick<Measured, 'stored'>,
  now: number,
): number | undefined {
  if (isSameRecord(record[field], value) || time <= now - OLDEST) return undefined;
  // Readings of the phone may follow each other at once. The record's date is the one of their arrival.
  if (stored !== undefined && isSameRecord(record[field], stored)) return now;
  const last = lastChange(record, field);
  // Of a height only the whole record's last change is known.
  if (!last) return record[field] && time < Date.parse(record.dateUpdated ?? '') ? undefined : now;
  // What somebody has just entered would be missing in the history.
  return time > last ? last + CORRECTION_TIME + 1 : undefined;
}
