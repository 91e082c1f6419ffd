import { texts } from '../../localization';
import type { PatientProfile } from '../model/patient-profile';
import { accountHolder, firstNamesOf, getInitialsFromName } from '../rules/names';

export interface ActivePerson {
  name: string;
  initials: string;
}

/** Returns the person whose name is shown above records, or undefined if no name is needed. Patients without a family
 *  see their name only if `hasRoom` is true, which means that space for it is already reserved. */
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
