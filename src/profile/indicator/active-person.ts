import { texts } from '../../localization';
import type { PatientProfile } from '../model/patient-profile';
import { accountHolder, firstNamesOf, getInitialsFromName } from '../rules/names';

export interface ActivePerson {
  name: string;
  initials: string;
}

/** `hasRoom`: space for a name is already reserved, so even patients without a family see their own name. */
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
