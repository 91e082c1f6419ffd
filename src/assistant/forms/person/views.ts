/*
 * Defines two views, each with its own symbol as id and a screen component that is imported only
 * when its `screen` function is called.
 */
import { defineView } from '../../../shell/navigation/view-service';

export const fillPersonDetailsView = defineView({
  viewId: Symbol('fillPersonDetailsView'),
  elementId: '#fill-person-details',
  screen: () => import('./FillPersonDetailsScreen.vue'),
  transition: 'slide:left',
});

export const confirmationTextView = defineView({
  viewId: Symbol('confirmationTextView'),
  elementId: '#confirmation-text',
  screen: () => import('./ConfirmationTextScreen.vue'),
  transition: 'slide:left',
});
