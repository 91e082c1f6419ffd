/*
 * Describes the two-factor settings view, whose component is loaded only when `screen` is called.
 */
import { defineView } from '../../../shell/navigation/view-service';

export const twoFactorAuthSettingsView = defineView({
  viewId: 'two-factor-auth-settings',
  elementId: '#two-factor-auth-settings',
  screen: () => import('./TwoFactorAuthSettingsScreen.vue'),
  transition: 'slide:left',
});
