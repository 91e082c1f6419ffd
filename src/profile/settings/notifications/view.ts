/*
 * Describes the notification settings screen, whose component is imported when `screen` is called.
 */
import { defineView } from '../../../shell/navigation/view-service';

export const notificationSettingsView = defineView({
  viewId: 'notification-settings',
  elementId: '#notification-settings',
  screen: () => import('./NotificationSettingsScreen.vue'),
  transition: 'slide:left',
});
