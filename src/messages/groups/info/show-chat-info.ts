import type { DoctorRecord } from '../../../doctors';
import type { Services } from '../../../shell/services';
import { threadView } from '../../views';
import { chatInfoView } from '../views';
import { GroupChatInfoViewModel } from './group-chat-info-view-model';

/** Opens the screen of a group. Whoever leaves the group there is taken back past its conversation. */
export function showChatInfo(services: Services, otherParticipant: DoctorRecord): void {
  const { groupChatManage, navigation, viewService } = services;
  const steps = viewService.getCurrentViewId() === threadView.viewId ? 2 : 1;
  const viewModel = new GroupChatInfoViewModel(services, groupChatManage);
  viewModel.bind('leaveChatEvent', async ({ originalDbThread }) => {
    const hasLeft = await groupChatManage.leaveGroupChat(originalDbThread);
    if (hasLeft && viewService.getCurrentViewId() === chatInfoView.viewId) navigation.goBack(steps);
  });
  viewModel.load(otherParticipant);
  viewService.navigateToView(chatInfoView, viewModel);
}
