/*
 * Ties each view of the account to its element in the page and to a screen, whose component is
 * loaded by a dynamic import when `screen` is called.
 */
import { defineView } from '../navigation/view-service';

export const optionsView = defineView({
  viewId: 'options',
  elementId: '#view-options',
  screen: () => import('./options/OptionsScreen.vue'),
  transition: 'slide:left',
});

export const feedbackView = defineView({
  viewId: 'send-feedback',
  elementId: '#send-feedback',
  screen: () => import('./feedback/FeedbackScreen.vue'),
  transition: 'slide:left',
});

export const accountDataView = defineView({
  viewId: 'export-data',
  elementId: '#export-data',
  screen: () => import('./account-data/AccountDataScreen.vue'),
  transition: 'slide:left',
});
