/*
 * Checks the wording of subscriptions and the rules by which their list changes. The first tests
 * call the formatter directly. The later ones build view models on `fakeServices`, mostly with the
 * real `SubscriptionsService` put on the same object afterwards, because the service and the view
 * model need each other's surroundings. Requests, dialogs and app events are doubles, so a test
 * decides when an answer arrives or the app resumes.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { texts } from '../../localization';
import { homeTable } from '../../localization/texts/tables';
import { fakeServices } from '../../shell/fake-services';
import type { CardSubscription } from '../model/card-subscription';
import { AddSubscriptionViewModel } from './add-subscription-view-model';
import { buildPaymentMethod, formatSubscription } from './subscription-formatter';
import { SubscriptionViewModel } from './subscription-view-model';
import { SubscriptionsService } from './subscriptions-service';
import { subscriptionsView } from './views';

// `texts` is one shared object, so English is restored here after a test that writes German into
// it.
beforeEach(() => {
  Object.assign(texts, homeTable('en'));
});

/**
 * This double joins its arguments unchanged. The capitals in "19 EUR" therefore come from the code
 * under test, since the data below has "eur".
 */
const priceService = { formatPrice: (value: number | string, currency: string) => `${value} ${currency}` };
/**
 * Days count from 1 but months from 0, so day 5 of month 0 reads "5 January". The period ends a
 * second from now, which makes a cancelled subscription read "Ends on" rather than "Ended on".
 */
const running: CardSubscription = {
  id: '1',
  product_name: 'Care',
  status: 'active',
  isActive: true,
  interval: 'month',
  intervalCount: 1,
  amount: 19,
  currency: 'eur',
  next_on_day: 5,
  next_on_month: 0,
  currentPeriodEnd: Date.now() + 1000,
};
/**
 * Month 4 is May, counted from 0.
 */
const over = { isActive: false, status: 'canceled', last_period_day: 3, last_period_month: 4 } as const;

test('its badges say how often and how it stands, in the language of the page', () => {
  Object.assign(texts, homeTable('de'));
  const badges = (fields: Partial<CardSubscription>) => {
    const { interval_description, subscription_status } = formatSubscription(
      { ...running, ...fields },
      fakeServices({ priceService }),
    );
    return [interval_description, subscription_status];
  };
  expect(badges({})).toEqual(['Monatlich', 'Aktiv']);
  // A period of three months has no badge of its own, so the text is empty instead of a wrong
  // "Monatlich".
  expect(badges({ intervalCount: 3, status: 'unpaid' })).toEqual(['', 'Unbezahlt']);
});

// The last row has `currentPeriodEnd: 1`, a millisecond after the start of 1970, so its end reads
// "Ended". With no start month and no cancellation day, those two parts drop out. An active
// subscription without a next day has an empty period text, while a cancelled one has none at all.
test.each<[Partial<CardSubscription>, string, string | undefined]>([
  [{}, 'Subscription of 19 EUR/Month', 'Next on 5 January'],
  [{ intervalCount: 3, next_on_day: undefined }, 'Subscription of 19 EUR/3 months', ''],
  [
    { ...over, started_day: 1, started_month: 0, canceled_day: 2, canceled_month: 2 },
    'Subscription of 19 EUR/Month · Started on 1 January · Canceled on 2 March · Ends on 3 May',
    undefined,
  ],
  [{ ...over, started_month: null, currentPeriodEnd: 1 }, 'Subscription of 19 EUR/Month · Ended on 3 May', undefined],
])('%j', (fields, amount_description, period_description) => {
  const formatted = formatSubscription({ ...running, ...fields }, fakeServices({ priceService }));
  expect(formatted).toMatchObject({ amount_description });
  expect(formatted.period_description).toBe(period_description);
});

test('the card has one line, also when it isn’t known', () => {
  expect(buildPaymentMethod({ card_brand: 'Visa', last4: '4242', expires_on: '08/28' })).toEqual([
    { card_brand: 'Visa', last_4_description: '···· 4242 · ', expires_on_description: 'Expires on 08/28' },
  ]);
  // The view model passes on whatever the reply holds, so the builder has to cope with a missing
  // card.
  expect(buildPaymentMethod()).toHaveLength(1);
});

// The current view is neither the list nor the form for adding, so `comeBack` isn't called and
// only the notifications change the list.
test('notifications change the list wherever the patient is', () => {
  const services = fakeServices({
    appState: { bind: () => () => {} },
    owedPayments: { onSubscribed: async () => {} },
    priceService,
    viewService: { getCurrentViewId: () => 'threadView' },
  });
  services.subscriptionsService = new SubscriptionsService(services);
  const viewModel = new SubscriptionViewModel(services);
  const tell = (operation: string, subscription: object) =>
    viewModel.handleSubscriptionNotification({ type: 'stripeSubscription', operation, subscription });
  tell('created', running);
  // A "created" for a known id is ignored, so the name stays "Care". The row may already be there
  // from a reading or an earlier notification.
  tell('created', { ...running, product_name: 'Another' });
  // An update of a known id replaces the row in place, which keeps "1" first. The next one has an
  // unknown id and is appended.
  tell('updated', { ...running, ...over });
  tell('updated', { ...running, id: '2' });
  expect(viewModel.subscriptions.map(({ id, product_name, status }) => [id, product_name, status])).toEqual([
    ['1', 'Care', 'canceled'],
    ['2', 'Care', 'active'],
  ]);
});

test('an answer that another reading has overtaken changes nothing', async () => {
  // Holds the `resolve` of each request in the order of sending, so that the test can answer them
  // in another order.
  const answers: ((reply: { subscriptions: CardSubscription[] }) => void)[] = [];
  const services = fakeServices({
    appState: { bind: () => () => {} },
    priceService,
    requests: { getJSON: () => new Promise((resolve) => answers.push(resolve as never)) },
    dialogs: { showMessage: vi.fn() },
  });
  services.subscriptionsService = new SubscriptionsService(services);
  const viewModel = new SubscriptionViewModel(services);
  // Each call runs up to its request before it returns, so both requests are waiting here. The
  // counter stands at 2, and the first reading holds 1.
  const readings = [viewModel.loadSubscriptions(), viewModel.loadSubscriptions()];
  answers[1]!({ subscriptions: [running] });
  // The older, empty answer comes last. Its reading finds 1 instead of 2 and leaves both the list
  // and `isLoading` alone.
  answers[0]!({ subscriptions: [] });
  await Promise.all(readings);
  expect(viewModel.subscriptions).toHaveLength(1);
  expect(viewModel.isLoading).toBe(false);
});

test('a list that couldn’t be read is read once there is a line again', async () => {
  const getJSON = vi
    .fn()
    .mockRejectedValueOnce(new Error('offline'))
    .mockResolvedValue({ subscriptions: [running] });
  const services = fakeServices({
    dialogs: { showMessage: vi.fn() },
    page: { isNativeShell: false },
    priceService,
    requests: { getJSON },
    viewService: { getCurrentViewId: () => subscriptionsView.viewId },
  });
  services.subscriptionsService = new SubscriptionsService(services);
  const viewModel = new SubscriptionViewModel(services);
  await viewModel.loadSubscriptions();
  // The first round reads again because the failure left `isLoaded` false. The second finds the
  // list loaded and, outside the native shell, sends nothing. With the failed request that makes
  // two calls.
  for (let time = 0; time < 2; time++) {
    services.appState.trigger('running', {});
    await vi.waitFor(() => expect(viewModel.isLoading).toBe(false));
  }
  expect([viewModel.subscriptions.length, getJSON.mock.calls.length]).toEqual([1, 2]);
});

test('each price on offer has one period: "Monthly" stands at none for three months', async () => {
  const prices = [
    { ...running, id: 'one' },
    { ...running, id: 'three', intervalCount: 3 },
  ];
  // `render` returns no promise, so the work handed to `showLoading` is collected here and awaited
  // before the products are compared.
  const readings: Promise<unknown>[] = [];
  const services = fakeServices({
    appState: { bind: () => () => {} },
    priceService,
    subscriptionsService: { getProducts: async () => [{ name: 'Care', prices }] as never },
    viewService: { showLoading: (_view, work) => void readings.push(work) },
  });
  const viewModel = new AddSubscriptionViewModel(services);
  viewModel.render();
  await Promise.all(readings);
  expect(viewModel.products.map(({ interval_label, price_label }) => [price_label, interval_label])).toEqual([
    ['19 EUR/Month', 'Monthly'],
    ['19 EUR/3 months', ''],
  ]);
});

test('the phone’s browser can’t call back: who comes from paying there finds the list', async () => {
  let run = () => {};
  const comeBack = vi.fn();
  const services = fakeServices({
    appState: {
      bind: (_event, handler) => {
        // Keeps the handler that the view model binds, so that calling `run` plays the return to
        // the application.
        run = handler as typeof run;
        return () => {};
      },
    },
    page: { isNativeShell: true },
    paymentService: { startPayment: async () => {} },
    subscriptionViewModel: { comeBack },
  });
  const viewModel = new AddSubscriptionViewModel(services);
  viewModel.chosen = 'care-month';
  run();
  // A return before any payment was started must not take the patient away from the form.
  expect(comeBack).not.toHaveBeenCalled();
  await viewModel.pay();
  run();
  expect(comeBack).toHaveBeenCalledOnce();
});

// `running` has no `data` key, which is how `onCancelClick` tells a row from a press event.
test.each([
  ['its row', running],
  ['the press on it, as scripts of clinics hand it over', { data: running }],
])('a subscription is cancelled by %s', async (_what, pressed) => {
  const cancelSubscription = vi.fn(async () => ({ ...running, ...over }));
  const services = fakeServices({
    appState: { bind: () => () => {} },
    dialogs: { showConfirmWithOptions: async () => true },
    priceService,
  });
  // Only the request is replaced. `buildSubscriptions` stays real, because the view model formats
  // the cancelled subscription with it before it enters the list.
  services.subscriptionsService = Object.assign(new SubscriptionsService(services), { cancelSubscription });
  await new SubscriptionViewModel(services).onCancelClick(pressed);
  expect(cancelSubscription).toHaveBeenCalledExactlyOnceWith('1');
});
