import { formatDate, nomenclature, parseDate, scheduledDatesHelper, texts } from '../../../localization';
import { ageOf, type BirthDate, type PatientProfile } from '../../../profile';
import type { FormPatientData, PatientDetailsSettings } from '../../model/medical-form';

/** Personal details by the name of their field. The date of birth is a day, such as "1986-03-01". */
export type PersonalData = Record<string, string>;

const STANDARD = [
  'firstName',
  'lastName',
  'dateOfBirth',
  'gender',
  'occupation',
  'knownAllergies',
  'phoneNumber',
  'email',
  'address',
];

/** Names of the fields in the order of the screen, in groups. */
export const FIELD_GROUPS = [
  ['firstName', 'lastName'],
  ['dateOfBirth', 'gender', 'occupation', 'customProp1', 'customProp2', 'customProp3'],
  ['phoneNumber', 'email', 'address', 'customProp4', 'customProp5', 'customProp6'],
  ['knownAllergies'],
];

export const labelsOf = ({ customLabels, customProps = {} }: PatientDetailsSettings): Record<string, string> => ({
  ...customLabels,
  ...Object.fromEntries(Object.entries(customProps).map(([name, { label }]) => [name, label])),
  ...texts.medicalFormLabels,
});

export function visibleFields({ customLabels = {}, customProps = {}, visibleProps }: PatientDetailsSettings): string[] {
  if (visibleProps?.length) return visibleProps;
  return [...new Set([...STANDARD, ...Object.keys(customLabels), ...Object.keys(customProps)])];
}

/** Returns the choices for the gender. The first one counts as "not specified", even in the form's own `genderList`. */
export function gendersOf({ genderList }: PatientDetailsSettings): string[] {
  if (genderList?.length) return genderList;
  const sexes = nomenclature.sex.map(({ value }) => nomenclature.getText('sex', value));
  return nomenclature.sex.some(({ value }) => !value) ? sexes : [texts.notSet, ...sexes];
}

export const toText = ({ day, month, year }: BirthDate): string =>
  formatDate(new Date(year, month - 1, day), 'yyyy-MM-dd');

/** Returns the date of birth as a date. A text without a time is read as local time, so that the day is the same in
 *  every time zone. */
export const toDate = (text: string): Date | null => parseDate(text, !text.includes('T'));

/** Returns the personal details that are known from the profile. */
export function personalDataOf(profile: PatientProfile, settings: PatientDetailsSettings): PersonalData {
  const { allergies, birthDate, firstName = '', lastName = '', patientPhone, personalEmail = '', sex } = profile;
  const { code, phoneNumber } = patientPhone ?? {};
  const gender = sex ? nomenclature.getText('sex', sex) : '';
  const genders = gendersOf(settings);
  const custom = Object.entries(settings.customProps ?? {}).map(([name, { patientProp }]) => [
    name,
    valueAt(profile, patientProp),
  ]);
  return {
    firstName,
    lastName,
    email: personalEmail,
    phoneNumber: code && phoneNumber ? `+${code} ${phoneNumber}` : '',
    dateOfBirth: birthDate?.day && birthDate.month && birthDate.year ? toText(birthDate) : '',
    gender: genders.includes(gender) ? gender : genders[0]!,
    knownAllergies: allergies?.join('\n') ?? '',
    ...Object.fromEntries(custom),
  };
}

/** Returns a value of the profile. `path` is the path of a field in `profile`, or "age". */
function valueAt(profile: PatientProfile, path: string): string {
  const value =
    path === 'age'
      ? profile.birthDate && ageOf(profile)
      : path.split('.').reduce<unknown>((found, key) => (found as Record<string, unknown> | null)?.[key], profile);
  return typeof value === 'string' || typeof value === 'number' ? String(value) : '';
}

/** Returns the details to store on the device. The gender is stored as a code, so that it is still recognized after a
 *  change of the language. If the form has its own list of genders (`genderList`), the name from that list is stored as
 *  it is. */
export function toKept(data: PersonalData, { genderList }: PatientDetailsSettings): PersonalData {
  const sex = nomenclature.sex.find(({ value }) => nomenclature.getText('sex', value) === data.gender);
  return { ...data, ...(sex && !genderList?.length && { gender: String(sex.value) }) };
}

export function fromKept(data: PersonalData, settings: PatientDetailsSettings): PersonalData {
  const genders = gendersOf(settings);
  const names = [data.gender, nomenclature.getText('sex', data.gender)];
  return { ...data, gender: genders.find((gender) => names.includes(gender)) ?? genders[0]! };
}

/** Returns whether the field `name` is empty. The gender is also empty if it is the first of `genders` ("not set"). */
export const isMissing = (name: string, data: PersonalData, genders: string[]): boolean =>
  name === 'gender' ? !data.gender || data.gender === genders[0] : !data[name]?.trim();

/** Returns the personal details for the completed form: all fields from `visibleFields`, even the empty ones. */
export function patientPropsOf(data: PersonalData, settings: PatientDetailsSettings): FormPatientData['patientProps'] {
  const labels = labelsOf(settings);
  const genders = gendersOf(settings);
  return visibleFields(settings).map((name) => {
    const value = isMissing(name, data, genders) ? '' : data[name]!.trim();
    const text = name === 'dateOfBirth' && value ? formatDate(toDate(value)!, scheduledDatesHelper.FORMAT7) : value;
    return { label: labels[name] ?? '', name, value: text };
  });
}
