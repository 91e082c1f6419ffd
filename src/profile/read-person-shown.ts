import { offlineError } from '../shell/requests/request-error';
import type { Services } from '../shell/services';

/** Rejects if the record can't be read: an empty record would look as if nothing had ever been measured. */
export async function readPersonShown({
  profileService,
  user,
}: Pick<Services, 'profileService' | 'user'>): Promise<void> {
  const profile = await profileService.profile();
  const { problem, unread } = profileService;
  // A share may hide the record. Then it is empty although nothing has failed.
  if (profile && !profile._id && (unread || !user.isShare)) throw problem ?? offlineError();
}
