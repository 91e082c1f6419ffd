/*
 * Defines the navigation entry of the profile's first screen, whose component is imported on
 * demand.
 */
import { defineView } from '../../shell/navigation/view-service';

export const profileHomeView = defineView({
  viewId: 1,
  elementId: '#tabstrip-profile',
  screen: () => import('./ProfileHomeScreen.vue'),
  isPersistent: true,
  keepsPerson: true,
  hasTabStrip: true,
});
