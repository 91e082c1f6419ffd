import { nomenclature } from '../../localization';
import type { FamilyMember, RelatedProfile, Relationship } from '../model/family';
import type { PatientProfile } from '../model/patient-profile';
import { getInitialsFromName } from '../rules/names';

/** Texts and facts about a relative that the family's list shows. */
interface Shown {
  /** empty if there is no name */
  fullName: string;
  /** relationship to the patient */
  detailsText: string;
  initials: string;
  isAccepted: boolean;
  /** true if the relative takes care of the patient, who therefore can't remove the relative */
  isUserDependentOnMember: boolean;
}

/** Family member inside the patient's account. */
export type MemberRow = FamilyMember & Shown;
/** Relative with an account of their own. */
export type RelatedRow = RelatedProfile & Shown;

const joined = (...names: (string | undefined)[]): string =>
  names
    .map((name) => name?.trim())
    .filter(Boolean)
    .join(' ');

const relationshipText = (code: Relationship | null): string => nomenclature.getText('relationship', code);

/** Returns whether the patient depends on a relative, as a child depends on a parent. `code` is the relationship of the
 *  relative to the patient. */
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

/** Returns the list data of a relative. Until an invited person has joined, the e-mail address replaces the name. */
export const relatedRow = (relative: RelatedProfile): RelatedRow => ({
  ...relative,
  fullName: relative.firstName ? joined(relative.firstName, relative.lastName) : relative.invitation.email,
  detailsText: relationshipText(relative.relationship),
  initials: relative.firstName ? getInitialsFromName(relative.firstName, relative.lastName) : '',
  isAccepted: (relative.status ?? 'accepted') === 'accepted',
  isUserDependentOnMember: dependsOn(relative.relationship),
});

/** Returns the fields that the service stores for a family member. The source can be a list row, a profile or a
 *  form. */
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
