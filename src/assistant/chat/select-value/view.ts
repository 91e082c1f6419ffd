/*
 * Defines the view of the value list, whose component is imported when `screen` is called.
 */
import { defineView } from '../../../shell/navigation/view-service';

export const formSelectValueView = defineView({
  viewId: Symbol('formSelectValueView'),
  elementId: '#form-select-value',
  screen: () => import('./FormSelectValueScreen.vue'),
  transition: 'slide:left',
});
