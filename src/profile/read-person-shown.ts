import { offlineError } from '../shell/requests/request-error';
import type { Services } from '../shell/services';

/** Rejects if the record can't be read: an empty record would look as if nothing had ever been measured. */
export async function readPersonShown({
  profileService,
  user,
}: Pick<Services, 'profileService' | 'user'>): Promise<void> {
  const profile = await profileService.profile();
  // If the patient hasn't shared the profile, `profile` is null. That isn't an error.
  if (profile && !profile._id && !user.isShare) throw profileService.problem ?? offlineError();
}
