import type { UserData } from './user-data';

/** "profile" includes readings and lab results. "records" are illnesses, treatments and documents. */
export type SharedPart = 'profile' | 'records' | 'family';

/** Returns whether the patient hasn't shared `part`. Then show "Not shared": an empty list would mean "none". */
export const isHidden = (
  { dataVisible, isShare, profileVisible }: Pick<UserData, 'dataVisible' | 'isShare' | 'profileVisible'>,
  part: SharedPart,
): boolean => Boolean(isShare) && !{ family: false, profile: profileVisible, records: dataVisible }[part];
