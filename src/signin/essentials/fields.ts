import { texts } from '../../localization';

interface Field {
  /** name of the field in `patientEssentialsConfig`, which says whether the field is required */
  rule?: string;
  /** key of the message for a missing value; a field without a message is checked by the service */
  missing?: keyof typeof texts;
}

const fields = {
  firstName: { rule: 'firstName', missing: 'clientFillFirstName' },
  middleName: { rule: 'fullName.middleName', missing: 'clientFillMiddleName' },
  lastName: { rule: 'lastName', missing: 'clientFillLastName' },
  personalEmail: { rule: 'personalEmail', missing: 'clientFillEmail' },
  phoneNumberText: { rule: 'patientPhone.phoneNumber', missing: 'clientFillPhone' },
  birthDate: { rule: 'birthDate', missing: 'clientFillCompleteBirthday' },
  sex: { rule: 'sex', missing: 'clientSelectSex' },
  patientTimezone: { rule: 'coreSharedProfile.patientTimezone', missing: 'clientFillTimezone' },
  patientSourceExtra: { missing: 'clientFillSpecifiedSource' },
  selectedSource: { rule: 'patientSource' },
  sexAtBirthValue: { rule: 'coreSharedProfile.sexAtBirth.id' },
  region: { rule: 'coreSharedProfile.region.name' },
  state: { rule: 'coreSharedProfile.state.id' },
  address: { rule: 'coreSharedProfile.address' },
  address2: { rule: 'coreSharedProfile.address2' },
  city: { rule: 'coreSharedProfile.city' },
  zipCode: { rule: 'coreSharedProfile.zipCode' },
} satisfies Record<string, Field>;

export type FieldId = keyof typeof fields;

/** Field that the page checks before it sends anything. */
export interface RequiredField {
  id: FieldId;
  customValidation?(value: unknown): boolean;
}

/** Error messages by the field beside which they are shown. */
export type Problems = Partial<Record<FieldId | 'selectedCodeOption' | 'hasAgreed', string>>;

export const fieldIds = Object.keys(fields) as FieldId[];

export const ruleOf = (id: FieldId): string | undefined => (fields[id] as Field).rule;

export const requiredFieldMessage = (id: FieldId): string =>
  texts[(fields[id] as Field).missing ?? 'clientFillRequiredFields'] as string;

export const isFilled = (value: unknown): boolean =>
  typeof value === 'string' ? value.trim() !== '' : value !== null && value !== undefined;
