import { getNames, initialOf, texts } from '../../localization';
import { WhiteLabelEventEmitter } from '../../shell/hooks/white-label-events';
import { askScript } from '../../toolkit';
import type { FamilyMember } from '../model/family';
import type { PatientProfile } from '../model/patient-profile';
import type { BirthDate } from '../model/person';

type Names = Pick<PatientProfile, 'firstName' | 'lastName'>;

/** Functions of `vemo.profile` that scripts of clinics can replace. */
export const nameRules = {
  /** Returns the first letter of each name; empty without names. */
  getInitialsFromName: (first?: string, last?: string): string =>
    [first, last].map((name) => initialOf(name?.trim())).join(''),

  /** Returns false if the first or the last name is an empty text. A clinic's script can change the result. */
  validateNames(firstName?: string, lastName?: string): boolean {
    const check = { firstName, lastName, isValid: firstName !== '' && lastName !== '' };
    WhiteLabelEventEmitter.Get().trigger('profile.afterValidateNames', check);
    return check.isValid;
  },
};

const ownInitials = nameRules.getInitialsFromName;

export const getInitialsFromName: typeof ownInitials = (...names) =>
  askScript(() => nameRules.getInitialsFromName(...names)) ?? ownInitials(...names);

/** Returns first and last name, or "anonymous" if there are none. */
export const displayNameOf = ({ firstName, lastName }: Names): string =>
  [firstName, lastName]
    .map((name) => name?.trim())
    .filter(Boolean)
    .join(' ') || texts.anonymous;

interface Named {
  name: string;
  birthDate?: BirthDate | null;
}

/** Returns names that can be told apart. If relatives have the same name, their year of birth is added. */
export const distinctNames = (people: readonly Named[]): string[] =>
  people.map(({ name, birthDate }) => {
    const isAlone = people.filter((other) => other.name === name).length === 1;
    return isAlone || !birthDate?.year ? name : `${name} (${birthDate.year})`;
  });

/** Returns the first names of family members. If members have the same first name, their year of birth is added. */
export const firstNamesOf = (members: readonly Pick<FamilyMember, 'birthDate' | 'firstName'>[]): string[] =>
  distinctNames(members.map(({ birthDate, firstName }) => ({ name: firstName, birthDate })));

/** Returns the account holder's names and initials, even from the record of a family member. They are empty if there is
 *  no name. */
export function accountHolder({ parentId, parentFullName = '', firstName = '', lastName = '' }: PatientProfile) {
  const names = getNames((parentId ? parentFullName : `${firstName} ${lastName}`).trim());
  return { ...names, initials: getInitialsFromName(names.firstName.trim(), names.lastName.trim()) };
}

/** Person whose records the application can show. */
export interface FamilyEntry extends Partial<FamilyMember> {
  _id: string;
  displayName: string;
  initials: string;
}
