/*
 * Defines the payment step's view, whose screen is imported only when requested.
 */
import { defineView } from '../../shell/navigation/view-service';

export const askPaymentView = defineView({
  viewId: Symbol('askPayment'),
  elementId: '#ask-payment',
  screen: () => import('./AskPaymentScreen.vue'),
  transition: 'slide:left',
});
