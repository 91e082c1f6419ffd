import { texts } from '../../localization';
import type { PatientProfile } from '../model/patient-profile';
import { accountHolder, getInitialsFromName } from '../rules/names';

export interface ActivePerson {
  name: string;
  initials: string;
}

/** Nobody has to be told apart without a family, but the room for a name doesn't stay empty. */
export function activePersonOf(
  profile: PatientProfile | null,
  isMain: boolean,
  hasRoom: boolean,
): ActivePerson | undefined {
  if (!profile || (isMain && !hasRoom && !profile.familyMembers?.length)) return undefined;
  if (isMain) return { name: texts.youLabel, initials: accountHolder(profile).initials };
  const { firstName = '', lastName } = profile;
  return { name: firstName, initials: getInitialsFromName(firstName, lastName) };
}
