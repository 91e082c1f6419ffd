import { texts } from '../../localization';
import type { PatientProfile } from '../model/patient-profile';
import { accountHolder, firstNamesOf, getInitialsFromName } from '../rules/names';

export interface ActivePerson {
  name: string;
  initials: string;
}

/** `hasRoom`: the screen has left space for a name, so even a patient without a family sees "You" there. */
export function activePersonOf(
  profile: PatientProfile | null,
  isMain: boolean,
  hasRoom: boolean,
): ActivePerson | undefined {
  if (!profile || (isMain && !hasRoom && !profile.familyMembers?.length)) return undefined;
  if (isMain) return { name: texts.youLabel, initials: accountHolder(profile).initials };
  const { familyMembers = [], firstName = '', lastName, userId } = profile;
  const index = familyMembers.findIndex(({ _id }) => String(_id) === String(userId));
  return { name: firstNamesOf(familyMembers)[index] ?? firstName, initials: getInitialsFromName(firstName, lastName) };
}
