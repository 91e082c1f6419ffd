/*
 * Defines the screen of the prescriptions; its component is imported only on demand.
 */
import { defineView } from '../../shell/navigation/view-service';

export const prescriptionsView = defineView({
  viewId: 'prescriptions',
  elementId: '#tabstrip-profile-prescriptions',
  screen: () => import('./PrescriptionListScreen.vue'),
  transition: 'slide:left',
  hasTabStrip: true,
});
