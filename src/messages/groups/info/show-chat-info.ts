import type { DoctorRecord } from '../../../doctors';
import type { Services } from '../../../shell/services';
import { threadView } from '../../views';
import { chatInfoView } from '../views';
import { GroupChatInfoViewModel } from './group-chat-info-view-model';

/** Opens the screen with the members of a group. If the user leaves the group there, its conversation is closed as
 *  well. */
export function showChatInfo(services: Services, otherParticipant: DoctorRecord): void {
  const { groupChatManage, viewService } = services;
  const steps = viewService.getCurrentViewId() === threadView.viewId ? 2 : 1;
  const viewModel = new GroupChatInfoViewModel(services, groupChatManage);
  viewModel.bind('leaveChatEvent', async ({ originalDbThread }) => {
    if (await groupChatManage.leaveGroupChat(originalDbThread)) viewService.leave(viewModel, steps);
  });
  viewModel.load(otherParticipant);
  viewService.navigateToView(chatInfoView, viewModel);
}
