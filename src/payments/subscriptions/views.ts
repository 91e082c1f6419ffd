/*
 * Defines the two subscription screens; each `screen` function imports its component only when
 * called, so comparing view ids loads neither.
 */
import { defineView } from '../../shell/navigation/view-service';

export const subscriptionsView = defineView({
  viewId: '#tabstrip-profile-subscriptions',
  elementId: '#tabstrip-profile-subscriptions',
  screen: () => import('./SubscriptionsScreen.vue'),
  transition: 'slide:left',
});

export const addSubscriptionView = defineView({
  viewId: Symbol('addSubscription'),
  elementId: '#tabstrip-profile-add-subscription',
  screen: () => import('./AddSubscriptionScreen.vue'),
  transition: 'slide:left',
});
