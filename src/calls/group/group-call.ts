import type { GroupChatDetails } from '../../messages';
import { openRealtimeDatabase } from '../../platform/realtime-database';
import type { Services } from '../../shell/services';
import type { CallFacts } from '../screen/call-view-model';
import { GroupVideoCallViewModel } from './group-video-call-view-model';

/** Makes the call ready to be shown. Its code and that of the media server's client come with the first one. */
export async function createGroupCall(
  facts: CallFacts & { groupChatDetails: GroupChatDetails },
  services: Services,
): Promise<GroupVideoCallViewModel> {
  const [{ Device }, database, profile] = await Promise.all([
    import('mediasoup-client'),
    openRealtimeDatabase(),
    services.profileService.profile(),
  ]);
  const myId = profile?.userId ?? services.user.id!;
  return new GroupVideoCallViewModel(services, { ...facts, database, device: new Device(), myId });
}
