/*
 * Registers the view for filling in questions, whose screen is imported on demand.
 */
import { defineView } from '../../../shell/navigation/view-service';

export const fillQuestionsView = defineView({
  viewId: Symbol('fillQuestionsView'),
  elementId: '#fill-questions',
  screen: () => import('./FillQuestionsScreen.vue'),
  transition: 'slide:left',
});
