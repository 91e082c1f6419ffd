import { nomenclature } from '../../localization';
import type { FamilyMember, RelatedProfile, Relationship } from '../model/family';
import type { PatientProfile } from '../model/patient-profile';
import { getInitialsFromName } from '../rules/names';

/** What a row of the family says beside its record. */
interface Shown {
  /** empty for somebody without a name */
  fullName: string;
  /** what they are to the patient */
  detailsText: string;
  initials: string;
  isAccepted: boolean;
  /** They look after the patient, who can't part from them. */
  isUserDependentOnMember: boolean;
}

/** Somebody inside the patient's account. */
export type MemberRow = FamilyMember & Shown;
/** Somebody with an account of their own. */
export type RelatedRow = RelatedProfile & Shown;

const joined = (...names: (string | undefined)[]): string =>
  names
    .map((name) => name?.trim())
    .filter(Boolean)
    .join(' ');

const relationshipText = (code: Relationship | null): string => nomenclature.getText('relationship', code);

/** The relative is to the patient what a child has in a parent. */
export function dependsOn(code: Relationship | null): boolean {
  const list = nomenclature.relationship;
  const opposite = list.find(({ value }) => value === code)?.to;
  return list.find(({ value }) => value === opposite)?.dependent ?? false;
}

export const memberRow = (member: FamilyMember): MemberRow => ({
  ...member,
  fullName: joined(member.firstName, member.lastName),
  detailsText: relationshipText(member.relationship),
  initials: getInitialsFromName(member.firstName, member.lastName),
  isAccepted: true,
  isUserDependentOnMember: false,
});

/** Until an invited person has joined, their address stands for them. */
export const relatedRow = (relative: RelatedProfile): RelatedRow => ({
  ...relative,
  fullName: relative.firstName ? joined(relative.firstName, relative.lastName) : relative.invitation.email,
  detailsText: relationshipText(relative.relationship),
  initials: relative.firstName ? getInitialsFromName(relative.firstName, relative.lastName) : '',
  isAccepted: (relative.status ?? 'accepted') === 'accepted',
  isUserDependentOnMember: dependsOn(relative.relationship),
});

/** Of a row, a whole profile or a form, what the service keeps of a member. */
export const makeFamilyMemberFromObj = (source: Partial<FamilyMember> | PatientProfile): FamilyMember => {
  const { weight = null, weightUnit, height = null, heightUnit, personalEmail, patientPhone } = source;
  const measures = { weight, weightUnit, height, heightUnit, personalEmail, patientPhone } as FamilyMember;
  return {
    ...measures,
    _id: source._id ?? null,
    firstName: source.firstName ?? '',
    lastName: source.lastName ?? '',
    sex: source.sex || '',
    birthDate: source.birthDate ?? null,
    relationship: ('relationship' in source && source.relationship) || null,
  };
};
