import { offlineError } from '../shell/requests/request-error';
import type { Services } from '../shell/services';

/** For a screen of what stands in the record. Rejects when that couldn't be read: an empty one, which stands in for it, would
 *  look as if nothing had ever been measured. */
export async function readPersonShown({
  profileService,
  user,
}: Pick<Services, 'profileService' | 'user'>): Promise<void> {
  const profile = await profileService.profile();
  // A share may hide it.
  if (profile && !profile._id && !user.isShare) throw profileService.problem ?? offlineError();
}
