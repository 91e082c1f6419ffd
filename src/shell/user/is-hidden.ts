import type { UserData } from './user-data';

/** "profile" includes readings and lab results. "records" are illnesses, treatments and documents. */
export type SharedPart = 'profile' | 'records' | 'family';

/** Show "Not shared" for a hidden part, because an empty list would mean that the patient has no such data. */
export const isHidden = (
  { dataVisible, isShare, profileVisible }: Pick<UserData, 'dataVisible' | 'isShare' | 'profileVisible'>,
  part: SharedPart,
): boolean => Boolean(isShare) && !{ family: false, profile: profileVisible, records: dataVisible }[part];
