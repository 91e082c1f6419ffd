/*
 * Describes the view of the section, whose screen is imported only when `screen` is called.
 */
import { defineView } from '../../shell/navigation/view-service';

export const contentHubView = defineView({
  viewId: 'contentHubView',
  elementId: '#tabstrip-contenthub',
  screen: () => import('./ContentHubScreen.vue'),
  hasTabStrip: true,
});
