import type { BirthDate, PatientPhone, Sex } from './person';
import type { DisplayUnit } from './vital-signs';

/** Relationship of a relative to the patient:
 *  1 child, 2 care recipient, 3 grandchild, 4 ward, 5 sibling, 6 spouse, 7 partner, 8 other,
 *  11 parent, 12 caregiver, 13 grandparent, 14 guardian */
export type Relationship = 1 | 2 | 3 | 4 | 5 | 6 | 7 | 8 | 11 | 12 | 13 | 14;

/** Family member inside the patient's own account. */
export interface FamilyMember {
  /** id of the member; null before the member is saved */
  _id: string | null;
  parentId?: string;
  firstName: string;
  lastName: string;
  birthDate: BirthDate | null;
  sex: Sex | '';
  relationship: Relationship | null;
  /** in pounds */
  weight: number | null;
  weightUnit: DisplayUnit;
  /** in inches */
  height: number | null;
  heightUnit: DisplayUnit;
  personalEmail: string;
  patientPhone: PatientPhone;
}

/** Relative with an account of their own, or with an invitation to one. */
export interface RelatedProfile {
  relatedProfileId: string;
  firstName: string;
  lastName: string;
  relationship: Relationship;
  /** "accepted" or missing: the relative has an account; any other value: the invitation wasn't accepted yet */
  status?: string;
  invitation: { email: string };
}
