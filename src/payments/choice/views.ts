/*
 * Defines the two payment views, each tied to its page element and to a screen that is imported
 * when `screen` is called.
 */
import { defineView } from '../../shell/navigation/view-service';

export const payConsultationView = defineView({
  viewId: Symbol('payConsultation'),
  elementId: '#pay-consultation',
  screen: () => import('./PayConsultationScreen.vue'),
  transition: 'slide:left',
});

export const paySubscriptionView = defineView({
  viewId: Symbol('paySubscriptionView'),
  elementId: '#pay-subscription',
  screen: () => import('./PaySubscriptionScreen.vue'),
  transition: 'slide:left',
});
