import type { GroupChatDetails } from '../../messages';
import { openRealtimeDatabase } from '../../platform/realtime-database';
import type { Services } from '../../shell/services';
import type { CallFacts } from '../screen/call-view-model';
import { GroupVideoCallViewModel } from './group-video-call-view-model';

/** Loads the library for the media server and opens the database. Resolves with a
 *  function that creates the call's view model. */
export async function prepareGroupCall(
  facts: CallFacts & { groupChatDetails: GroupChatDetails },
  services: Services,
): Promise<() => GroupVideoCallViewModel> {
  const [{ Device }, database, profile] = await Promise.all([
    import('mediasoup-client'),
    openRealtimeDatabase(),
    services.profileService.profile(),
  ]);
  const myId = profile?.userId ?? services.user.id!;
  return () => new GroupVideoCallViewModel(services, { ...facts, database, device: new Device(), myId });
}
