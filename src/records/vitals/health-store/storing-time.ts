import { CORRECTION_TIME, lastChange, type PatientProfile } from '../../../profile';
import { isSameRecord } from '../../../shell/storage/is-same-record';
import type { Measured } from '../../../shell/storage/keys';
import type { HealthMeasure } from './measures';

export type HealthField = HealthMeasure['field'];

/** Readings that are older than this many milliseconds aren't saved. The record stores the time at which a reading
 *  arrives and not the time at which it was measured, so an old reading would look like one of today. For a reading of
 *  the last seven days, that difference is accepted, so that the patient's latest value isn't missing. */
const OLDEST = 7 * 86_400_000;

/** Returns the time from which a reading may be saved in the record, or undefined if it must not be saved at all. A
 *  reading may have to wait, because it would otherwise overwrite a value that was saved shortly before. */
export function storingTime(
  record: PatientProfile,
  field: HealthField,
  { stored, time, value }: NonNullable<Measured['waiting']> & Pick<Measured, 'stored'>,
  now: number,
): number | undefined {
  if (isSameRecord(record[field], value) || time <= now - OLDEST) return undefined;
  // `stored` is the value that this phone saved last. If the record still has that value, nobody has changed it since,
  // and `value` is newer. So `value` can be saved at once, even if it overwrites the phone's earlier reading.
  if (stored !== undefined && isSameRecord(record[field], stored)) return now;
  /** time at which the record's value was saved; it may have been measured earlier */
  const last = lastChange(record, field);
  // The height has no history, so `last` is missing. The last change of the whole record is used in its place: a height
  // that was measured before that change isn't saved, because the record's height may be newer.
  if (!last) return record[field] && time < Date.parse(record.dateUpdated ?? '') ? undefined : now;
  // A save within `CORRECTION_TIME` after `last` would overwrite the last value instead of adding a new one. A value that
  // was measured before `last` isn't saved.
  return time > last ? last + CORRECTION_TIME + 1 : undefined;
}
