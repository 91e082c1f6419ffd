import { CORRECTION_TIME, lastChange, type PatientProfile } from '../../../profile';
import { isSameRecord } from '../../../shell/storage/is-same-record';
import type { Measured } from '../../../shell/storage/keys';
import type { HealthMeasure } from './measures';

export type HealthField = HealthMeasure['field'];

/** Greatest age of a reading that is saved, in milliseconds. The record gives a reading the time of its arrival, so an
 *  old one would look like one of today. */
const OLDEST = 7 * 86_400_000;

/** Returns the earliest time at which a reading of the phone can be saved in the record, in milliseconds. Returns
 *  undefined if the reading is too old, or if the record has the same value or a newer one. */
export function storingTime(
  record: PatientProfile,
  field: HealthField,
  { stored, time, value }: NonNullable<Measured['waiting']> & Pick<Measured, 'stored'>,
  now: number,
): number | undefined {
  if (isSameRecord(record[field], value) || time <= now - OLDEST) return undefined;
  // If the record's present value came from this phone too, `value` is newer, because `MeasuredReadings` ignores older
  // readings. The dates can't show that: the record has the date on which a reading was saved, not the date on which it
  // was measured.
  if (stored !== undefined && isSameRecord(record[field], stored)) return now;
  const last = lastChange(record, field);
  // The height has no history, so the date of its last change is unknown. A reading from before the last change of the
  // whole record isn't saved, because the stored height may be newer.
  if (!last) return record[field] && time < Date.parse(record.dateUpdated ?? '') ? undefined : now;
  // The reading can be saved only after `CORRECTION_TIME`. Before that, it would count as a correction of the value
  // that somebody has just entered, and the history wouldn't keep that value.
  return time > last ? last + CORRECTION_TIME + 1 : undefined;
}
