import { getNames, texts } from '../../localization';
import type { FamilyMember } from '../model/family';
import type { PatientProfile } from '../model/patient-profile';

type Names = Pick<PatientProfile, 'firstName' | 'lastName'>;

/** One letter of each name; none when there are no names. */
export const getInitialsFromName = (first?: string, last?: string): string =>
  [first, last].map((name) => (name ?? '').trim().charAt(0).toUpperCase()).join('');

/** First and last name; whoever gave neither is anonymous. */
export const displayNameOf = ({ firstName, lastName }: Names): string =>
  [firstName, lastName]
    .map((name) => name?.trim())
    .filter(Boolean)
    .join(' ') || texts.anonymous;

/** The account holder, also while the record is that of a family member. */
export const accountHolder = ({ parentFullName, firstName = '', lastName = '' }: PatientProfile) =>
  getNames(parentFullName || `${firstName} ${lastName}`);

/** A person whom the application can show the records of. */
export interface FamilyEntry extends Partial<FamilyMember> {
  _id: string;
  displayName: string;
  initials: string;
}
