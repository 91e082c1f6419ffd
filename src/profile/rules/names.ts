import { getNames, initialOf, texts } from '../../localization';
import { WhiteLabelEventEmitter } from '../../shell/hooks/white-label-events';
import { askScript } from '../../toolkit';
import type { FamilyMember } from '../model/family';
import type { PatientProfile } from '../model/patient-profile';
import type { BirthDate } from '../model/person';

type Names = Pick<PatientProfile, 'firstName' | 'lastName'>;

/** Members of `vemo.profile`, where scripts of editions put their own in place. */
export const nameRules = {
  /** One letter of each name; none when there are no names. */
  getInitialsFromName: (first?: string, last?: string): string =>
    [first, last].map((name) => initialOf(name?.trim())).join(''),

  /** Both names are needed, unless the edition's script decides otherwise. */
  validateNames(firstName?: string, lastName?: string): boolean {
    const check = { firstName, lastName, isValid: firstName !== '' && lastName !== '' };
    WhiteLabelEventEmitter.Get().trigger('profile.afterValidateNames', check);
    return check.isValid;
  },
};

const ownInitials = nameRules.getInitialsFromName;

export const getInitialsFromName: typeof ownInitials = (...names) =>
  askScript(() => nameRules.getInitialsFromName(...names)) ?? ownInitials(...names);

/** First and last name; whoever gave neither is anonymous. */
export const displayNameOf = ({ firstName, lastName }: Names): string =>
  [firstName, lastName]
    .map((name) => name?.trim())
    .filter(Boolean)
    .join(' ') || texts.anonymous;

interface Named {
  name: string;
  birthDate?: BirthDate | null;
}

/** Relatives of one name are told apart by their year of birth. */
export const distinctNames = (people: readonly Named[]): string[] =>
  people.map(({ name, birthDate }) => {
    const isAlone = people.filter((other) => other.name === name).length === 1;
    return isAlone || !birthDate?.year ? name : `${name} (${birthDate.year})`;
  });

/** What the application calls the members of the family. */
export const firstNamesOf = (members: readonly Pick<FamilyMember, 'birthDate' | 'firstName'>[]): string[] =>
  distinctNames(members.map(({ birthDate, firstName }) => ({ name: firstName, birthDate })));

/** The account holder, also while the record is that of a family member. Without a name all are empty. */
export function accountHolder({ parentId, parentFullName = '', firstName = '', lastName = '' }: PatientProfile) {
  const names = getNames((parentId ? parentFullName : `${firstName} ${lastName}`).trim());
  return { ...names, initials: getInitialsFromName(names.firstName.trim(), names.lastName.trim()) };
}

/** A person whom the application can show the records of. */
export interface FamilyEntry extends Partial<FamilyMember> {
  _id: string;
  displayName: string;
  initials: string;
}
