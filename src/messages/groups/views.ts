/*
 * Describes the view with a group's details, whose screen is imported on demand.
 */
import { defineView } from '../../shell/navigation/view-service';

export const chatInfoView = defineView({
  viewId: 'chatInfoView',
  elementId: '#chat-info',
  screen: () => import('./info/GroupChatInfoScreen.vue'),
  transition: 'slide:left',
});
