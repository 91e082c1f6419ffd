import { CORRECTION_TIME, lastChange, type PatientProfile } from '../../../profile';
import { isSameRecord } from '../../../shell/storage/is-same-record';
import type { Measured } from '../../../shell/storage/keys';
import type { HealthMeasure } from './measures';

export type HealthField = HealthMeasure['field'];

/** Greatest age of a reading that is saved, in milliseconds. The record gives a reading the time of its arrival, so an
 *  old one would look like one of today. */
const OLDEST = 7 * 86_400_000;

/** Returns the earliest time at which a reading can be saved, or undefined if it isn't saved at all. */
export function storingTime(
  record: PatientProfile,
  field: HealthField,
  { stored, time, value }: NonNullable<Measured['waiting']> & Pick<Measured, 'stored'>,
  now: number,
): number | undefined {
  if (isSameRecord(record[field], value) || time <= now - OLDEST) return undefined;
  // Saves `value` at once if the record still has this phone's last reading, because `value` was measured after it.
  if (stored !== undefined && isSameRecord(record[field], stored)) return now;
  /** time at which the record's value was saved; it may have been measured earlier */
  const last = lastChange(record, field);
  // The height has no history, so the last change of the whole record counts as its date.
  if (!last) return record[field] && time < Date.parse(record.dateUpdated ?? '') ? undefined : now;
  // Waits until `CORRECTION_TIME` after `last`, because an earlier save would overwrite the last value, not add one.
  return time > last ? last + CORRECTION_TIME + 1 : undefined;
}
