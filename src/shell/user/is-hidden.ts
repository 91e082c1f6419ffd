import type { UserData } from './user-data';

/** Parts of a patient's data. When patients share their health record with a link, they choose whether to include
 *  "profile" (with readings and lab results) and "records" (conditions, treatments and documents). "family" is never
 *  included. */
export type SharedPart = 'profile' | 'records' | 'family';

/** Returns whether the user reads a shared health record in which `part` is hidden. Show "Not shared" in its place,
 *  because an empty list would mean that the patient has no such data. */
export const isHidden = (
  { dataVisible, isShare, profileVisible }: Pick<UserData, 'dataVisible' | 'isShare' | 'profileVisible'>,
  part: SharedPart,
): boolean => Boolean(isShare) && !{ family: false, profile: profileVisible, records: dataVisible }[part];
