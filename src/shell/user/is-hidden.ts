import type { UserData } from './user-data';

/** Parts of the health record that a patient can share with a link. "profile" includes readings and lab results.
 *  "records" are conditions, treatments and documents. The family is never shared. */
export type SharedPart = 'profile' | 'records' | 'family';

/** Returns whether a part is hidden from readers of a shared record. They read "Not shared" in its place, because an
 *  empty list would mean that there is nothing. */
export const isHidden = (
  { dataVisible, isShare, profileVisible }: Pick<UserData, 'dataVisible' | 'isShare' | 'profileVisible'>,
  part: SharedPart,
): boolean => Boolean(isShare) && !{ family: false, profile: profileVisible, records: dataVisible }[part];
