/*
 * Defines the view for choosing a doctor, whose screen is imported on demand.
 */
import { defineView } from '../../shell/navigation/view-service';

export const chooseDoctorView = defineView({
  viewId: Symbol('chooseDoctorView'),
  elementId: '#choose-doctor',
  screen: () => import('./ChooseDoctorScreen.vue'),
  transition: 'slide:left',
});
