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

test('a result page closes its own window, and not that of the next payment', async () => {
  // `publishPayments` replaces this empty function through `ofPage` below, so the call further
  // down runs the published one.
  const page = { onPaymentReady: async (_status: string) => {} };
  let openedLast = 'its own';
  const { reached } = startFeature(registerPayments, {
    publicNames: { ofPage: (names) => void Object.assign(page, names) },
    onPaymentReady: async () => void reached.push(openedLast),
  });
  const reading = page.onPaymentReady('fail');
  // The timer lets pending promise callbacks run first. By then the handler must have recorded
  // 'its own'; if it waited for a later task, it would read the value set on the next line and the
  // test would fail.
  await new Promise((nextPress) => setTimeout(nextPress));
  openedLast = 'the next';
  await reading;
  expect(reached).toEqual(['its own']);
});
