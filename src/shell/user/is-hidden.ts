import type { UserData } from './user-data';

/** What the link of a share can show: the profile with its readings and lab results, or the conditions, treatments and
 *  documents. The family is never among it. */
export type SharedPart = 'profile' | 'records' | 'family';

/** Whoever has opened such a link reads "Not shared" then. An empty list would say that there is nothing. */
export const isHidden = (
  { dataVisible, isShare, profileVisible }: Pick<UserData, 'dataVisible' | 'isShare' | 'profileVisible'>,
  part: SharedPart,
): boolean => Boolean(isShare) && !{ family: false, profile: profileVisible, records: dataVisible }[part];
