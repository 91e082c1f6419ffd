import type { PatientProfile } from '../../profile';
import { offlineError } from '../../shell/requests/request-error';
import type { Services } from '../../shell/services';

/** The record that all vitals stand in. Rejects when it couldn't be read: an empty one would look as if nothing had ever
 *  been measured. */
export async function readPersonShown({
  profileService,
  user,
}: Pick<Services, 'profileService' | 'user'>): Promise<PatientProfile> {
  const profile = await profileService.profile();
  if (profile && !profile._id && !user.isShare) throw profileService.problem ?? offlineError();
  // A share may hide it.
  return profile ?? {};
}
