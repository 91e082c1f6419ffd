import { texts } from '../../localization';
import type { PatientProfile } from '../model/patient-profile';
import { getInitialsFromName } from '../rules/names';

export interface ActivePerson {
  name: string;
  initials: string;
}

/** Nobody has to be told apart without a family. */
export function activePersonOf(profile: PatientProfile | null, isMain: boolean): ActivePerson | undefined {
  if (!profile || (isMain && !profile.familyMembers?.length)) return undefined;
  const { firstName = '', lastName } = profile;
  return { name: isMain ? texts.youLabel : firstName, initials: getInitialsFromName(firstName, lastName) };
}
