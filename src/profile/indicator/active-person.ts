import { texts } from '../../localization';
import type { PatientProfile } from '../model/patient-profile';
import { accountHolder, getInitialsFromName } from '../rules/names';

export interface ActivePerson {
  name: string;
  initials: string;
}

/** Nobody has to be told apart without a family. */
export function activePersonOf(profile: PatientProfile | null, isMain: boolean): ActivePerson | undefined {
  if (!profile || (isMain && !profile.familyMembers?.length)) return undefined;
  if (isMain) return { name: texts.youLabel, initials: accountHolder(profile).initials };
  const { firstName = '', lastName } = profile;
  return { name: firstName, initials: getInitialsFromName(firstName, lastName) };
}
