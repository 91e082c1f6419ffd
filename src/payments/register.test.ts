// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { completeConfiguration } from '../config';
import { startFeature } from '../shell/notifications/fake-start';
import { registerPayments } from './register';

test('a notification about a subscription reaches the list of subscriptions', async () => {
  completeConfiguration();
  const { reached, send } = startFeature(registerPayments, {
    profileRows: [],
    publicNames: { ofPage() {} },
    subscriptionViewModel: { handleSubscriptionNotification: ({ type }) => void reached.push(type) },
  });
  expect(await send('stripeSubscription')).toEqual([['stripeSubscription'], undefined]);
});
