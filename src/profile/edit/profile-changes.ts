import { plainCopy } from '../../toolkit';
import type { PatientProfile } from '../model/patient-profile';
import type { PropertyValuePair } from '../specific/profile-specific-fields';

const isRecord = (value: unknown): boolean => typeof value === 'object';

/** Records are the same when they would be stored alike. A missing field differs from an empty one. */
export const isSameValue = (one: unknown, other: unknown): boolean =>
  isRecord(one) && isRecord(other) ? JSON.stringify(one) === JSON.stringify(other) : one === other;

export interface ProfileUpdate {
  changes: Partial<PatientProfile>;
  hasChanges: boolean;
  /** the record as it would be */
  newProfile: PatientProfile;
}

/** What of a form differs from the record. */
export function prepareProfileUpdate(pairs: PropertyValuePair[], record: PatientProfile): ProfileUpdate {
  const values = Object.fromEntries(pairs.map(({ propertyName, value }) => [propertyName, value])) as PatientProfile;
  const { fullName } = values;
  if (fullName) values.firstName = `${fullName.firstName} ${fullName.middleName ?? ''}`.trim();
  const changed = Object.entries(values).filter(([name, value]) => !isSameValue(value, record[name as never]));
  return {
    changes: Object.fromEntries(changed),
    hasChanges: changed.length > 0,
    newProfile: { ...plainCopy(record), ...values },
  };
}
