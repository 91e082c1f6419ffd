/*
 * Defines the view of a completed form, whose screen component is imported on demand.
 */
import { defineView } from '../../../shell/navigation/view-service';

export const medicalFormResultView = defineView({
  viewId: Symbol('medicalFormResultView'),
  elementId: '#medical-form-result',
  screen: () => import('./MedicalFormResultScreen.vue'),
  transition: 'slide:left',
});
