/*
 * Tests that a payment goes out only while it is owed, and that the screens for paying close once
 * it is settled elsewhere. `open` connects the real payment, prepayment and subscription classes
 * to a fake service whose state is in `stored`. A typical test starts from an owed state, calls
 * `pay` or `follow`, replaces `stored.share` and then calls `tell`. `pay` asks the service itself,
 * while listeners learn of a new state only through `tell`, so both ways can be checked
 * separately. Messages, posted orders and closings go into one `log`, which `splice(0)` reads and
 * empties between steps.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { DoctorRecord, Share, StoredShare } from '../doctors';
import { texts } from '../localization';
import { fakeServices } from '../shell/fake-services';
import { RequestError } from '../shell/requests/request-error';
import { createServices } from '../shell/services';
import { ConsultationTimeChecker } from './consultation-time-checker';
import type { CardSubscription } from './model/card-subscription';
import { type PaymentOrder, type PaymentProviderId, PaymentPurpose } from './model/payment-order';
import { OwedPayments } from './owed-payments';
import { PaymentService } from './payment-service';
import { PrepaymentDefinition } from './prepayment-definition';
import type { Due } from './rules/still-owed';
import { SubscriptionDefinition } from './subscription-definition';
import { SubscriptionsService } from './subscriptions/subscriptions-service';

const now = new Date().toISOString();
const tomorrow = new Date(Date.now() + 86_400_000).toISOString();
/**
 * Shared by the product's price and the patient's subscriptions, so that both have the same
 * amount, currency and interval. The subscriptions in these tests carry no price id.
 */
const offer = { amount: 79.5, currency: 'eur', interval: 'month', intervalCount: 3 } as const;

beforeEach(() => {
  Object.assign(texts, {
    _language: 'en',
    doctorConsultation: 'Consultation',
    nothingToPay: 'nothing to pay',
    alreadySubscribed: 'has it',
  });
  vi.stubGlobal('vemoraPayment_lastOpenedWin', undefined);
  vi.stubGlobal('window', { open: () => ({ close() {}, redirectProxy: { goto() {} } }) });
  // Vitest calls the returned function after each test. It also removes the `window` stubs that a
  // test sets itself.
  return () => vi.unstubAllGlobals();
});

type Listener = (news: { shares: StoredShare[] }) => void;

/** Simulates a patient who is choosing how to pay. `stored` is the current state of the service. */
function open(first: Partial<Share>, subscriptions: Partial<CardSubscription>[] = []) {
  const log: string[] = [];
  // `follow` compares view models by identity. The fake `viewService` returns this same object, so
  // the patient counts as still being on the screen.
  const choice = {};
  // `order` is the reply to `check-order`: "success" means paid, and an `Error` makes the request
  // fail. With an empty text, the payment page's address names no order at all.
  const stored = { isReachable: true, order: 'waiting' as string | Error, share: first };
  const listeners = new Set<Listener>();
  // Builds a new record on each call, so a test can replace `stored.share` at any time and the
  // next read or `tell` delivers the new state.
  const shareOf = () => ({ _id: 's1', ...stored.share }) as StoredShare;
  const tell = () => {
    // Loops over a copy, because a listener may unsubscribe while it runs, as the one in `follow`
    // does.
    for (const listener of [...listeners]) listener({ shares: [shareOf()] });
  };
  const services = fakeServices({
    dialogs: { showMessage: async (message) => void log.push(String(message)) },
    doctorService: {
      // Computes the payment state with the real definitions, so the tests only have to supply raw
      // fields of a share. Both definitions are assigned further down, which works because this
      // method runs later.
      prepareDoctorDetails(share) {
        const doctor = {
          shareId: share._id,
          originalShare: share,
          doctorConsultationPrice: { price: 45, sign: 'EUR' },
        } as DoctorRecord;
        services.prepaymentDefinition.setPrepaymentDef(doctor);
        services.subscriptionDefinition.setSubscriptionDef(doctor);
        return doctor;
      },
    },
    featureParts: { ready: async () => {} },
    loadingTool: { showLoading() {}, hideLoading() {}, guardSlowRead() {} },
    moduleService: { getModuleByName: () => ({ refreshThreadView: async () => {} }) as never },
    page: { isNativeShell: false },
    reports: { trackError() {} },
    requests: {
      async ajax(address: string) {
        expect(address).toBe('https://app.example/check-order?orderId=o1');
        if (stored.order instanceof Error) throw stored.order;
        return stored.order as never;
      },
      // Any path other than "subscriptions" gets the list of products. The array is returned
      // itself and not as a copy, so a test can add a subscription after calling `open`.
      getJSON: async (path: string) =>
        (path === 'subscriptions'
          ? { subscriptions }
          : [{ name: 'Family', prices: [{ ...offer, id: 'family' }] }]) as never,
      postJSON: async (path: string) => {
        log.push(path);
        return `https://bank.example/${stored.order ? '?orderId=o1' : ''}` as never;
      },
    },
    shareService: {
      bind: ((_event: string, listener: Listener) => {
        // Keeps the contract that `OwedPayments` relies on: `bind` returns the function that ends
        // the subscription.
        listeners.add(listener);
        return () => listeners.delete(listener);
      }) as never,
      async readShare() {
        if (!stored.isReachable) throw new RequestError('offline', 0);
        return shareOf();
      },
    },
    site: { root: 'https://app.example' },
    subscriptionViewModel: { comeBack: () => void log.push('to the list') },
    user: { customData: { consultationEndTime: 86_400_000 } },
    viewService: { getCurrentViewModel: () => choice },
  });
  // These classes take `services` in their constructors, so they can only be added once the object
  // exists.
  services.consultationTimeChecker = new ConsultationTimeChecker(services);
  services.prepaymentDefinition = new PrepaymentDefinition(services);
  services.subscriptionDefinition = new SubscriptionDefinition(services);
  services.subscriptionsService = new SubscriptionsService(services);
  services.owedPayments = new OwedPayments(services);
  // The spread comes after the default, so an order with an explicit `shareId: undefined` loses
  // "s1". The tests for card subscriptions use this, as those belong to no conversation.
  const pay = (order: PaymentOrder, provider: PaymentProviderId = 'stripe', due?: Due) =>
    new PaymentService(services).startPayment(provider, { shareId: 's1', ...order }, undefined, due);
  const follow = (due: Due) =>
    services.owedPayments.follow({ shareId: 's1', ...due }, choice, () => void log.push('closed'));
  return { follow, log, owedPayments: services.owedPayments, pay, stored, tell };
}

/**
 * Waits for a timer, which fires after the pending promise callbacks. Needed where `tell` starts
 * the closing of the payment window, because nobody awaits that.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve));

const doctor = {
  associatedDoctor: { status: 2, doctorPrepaymentType: 'fullPrepayment', lastMessageDate: now },
} as const;
/**
 * "p2" stays pending throughout. Once "p1" is paid or declined, a check that looked for just any
 * pending payment would still find one.
 */
const request = (status: 1 | 2 | 3) => ({
  payments: [
    { id: 'p1', status },
    { id: 'p2', status: 1 as const },
  ],
});
/**
 * `payForApt` has to match `od_id` ("a1") and not `aptId` ("1").
 */
const appointment = (fields: object) => ({
  ordavioAppointments: [{ aptId: '1', od_id: 'a1', aptDate: now, ...fields }],
});
const plan = { remainingCount: 3, expiryDate: tomorrow } as Share['currentSubscription'];
const purpose = 'doctorConsultationPayment';

/**
 * Each row has a name, the order, the share while the payment is owed, and the share after it was
 * settled.
 */
const cases: [string, PaymentOrder, Partial<Share>, Partial<Share>][] = [
  ['a request that was paid', { id: 'p1', paymentPurpose: purpose }, request(1), request(2)],
  ['a request that was declined', { id: 'p1', paymentPurpose: purpose }, request(1), request(3)],
  [
    'a consultation that was paid beforehand',
    { paymentPurpose: 'doctorFullPrepayment' },
    { ...doctor, payments: [] },
    { ...doctor, payments: [{ id: 'p1', status: 2, settleDate: now }] },
  ],
  [
    'an appointment that was paid',
    { paymentPurpose: purpose, otherOrderData: { payForApt: 'a1' } },
    appointment({ videoPendingPay: true }),
    appointment({ videoPaid: true }),
  ],
  [
    'an appointment that was cancelled',
    { paymentPurpose: purpose, otherOrderData: { payForApt: 'a1' } },
    appointment({ videoPendingPay: true }),
    appointment({ videoPendingPay: true, aptCanceled: true }),
  ],
  [
    'a plan that was bought',
    { paymentPurpose: 'doctorSubscriptionPayment' },
    doctor,
    { ...doctor, currentSubscription: plan },
  ],
];

test.each(cases)('%s elsewhere: the choice closes, and no order goes out', async (_what, order, before, after) => {
  const { follow, log, pay, stored, tell } = open({ associatedDoctor: {}, ...before });
  follow(order);
  // News without a change must leave the choice open.
  tell();
  await pay(order);
  expect(log.splice(0)).toEqual(['requestStripe']);
  stored.share = { associatedDoctor: {}, ...after };
  // The page hasn't received the new state yet, so only the service can tell that nothing is owed any more.
  await pay(order);
  // A method without a payment page must be refused as well.
  await pay(order, 'subscription_credit');
  expect(log.splice(0)).toEqual(['nothing to pay', 'nothing to pay']);
  tell();
  tell();
  // The second `tell` adds nothing, since `follow` stops listening once it has closed the choice.
  // Nothing is awaited before this check, so it doesn't see the payment window being closed, which
  // first waits for a request.
  expect(log).toEqual(['nothing to pay', 'closed']);
});

// The columns after the name are the reply to `check-order`, the path that the window shows,
// whether the patient has closed it, and the expected log. Without a path, the window is at
// another site. "closed" without a message is expected where it stays unknown whether the patient
// has paid in this window.
test.each<[string, string | Error, string | undefined, boolean, string[]]>([
  ['elsewhere, while the window shows a provider’s page', 'waiting', undefined, false, ['nothing to pay', 'closed']],
  [
    'elsewhere, while it shows the site’s card form',
    'waiting',
    '/hyperpay-widget',
    false,
    ['nothing to pay', 'closed'],
  ],
  ['elsewhere, while it shows a result', 'waiting', '/payment-result/order', false, []],
  ['elsewhere, and the patient has closed the window', 'waiting', undefined, true, []],
  ['here, on the way from the provider to the result', 'success', undefined, false, []],
  ['perhaps here, as no address names the order', '', undefined, false, ['closed']],
  ['perhaps here, as the service can’t be asked', new Error('offline'), undefined, false, ['closed']],
])('paid %s', async (_where, order, pathname, closed, expected) => {
  const { log, pay, stored, tell } = open({ associatedDoctor: {}, ...request(1) });
  // Must be set before `pay`, because the address of the payment page depends on it.
  stored.order = order;
  const window = {
    closed,
    close: () => void log.push('closed'),
    redirectProxy: { goto() {} },
    get location() {
      // Browsers throw in the same way when a page reads the path of a window that shows another
      // origin.
      if (!pathname) throw new DOMException('It shows another site.');
      return { pathname };
    },
  };
  vi.stubGlobal('window', { open: () => window });
  await pay({ id: 'p1', paymentPurpose: purpose });
  tell();
  await settled();
  expect(log.splice(0)).toEqual(['requestStripe']);
  stored.share = { associatedDoctor: {}, ...request(2) };
  tell();
  tell();
  await settled();
  // Sorted because the order doesn't matter here: the window closes before the message appears,
  // while the table lists the message first.
  expect(log.sort()).toEqual(expected.sort());
});

test('a case that waits is paid once as well, and a script’s own order is nobody’s business', async () => {
  const { follow, log, pay, stored, tell } = open({
    associatedDoctor: {},
    isVemoraRequest: true,
    waitPaymentCase: true,
  });
  follow({ isWaitingCase: true });
  tell();
  stored.share = { ...stored.share, waitPaymentCase: false };
  tell();
  expect(log.splice(0)).toEqual(['nothing to pay', 'closed']);
  // The empty `due` names no conversation, so the share isn't consulted, although the order itself
  // carries "s1". Each of the four purposes therefore leads to an order.
  for (const paymentPurpose of Object.values(PaymentPurpose)) await pay({ paymentPurpose }, 'stripe', {});
  expect(log).toEqual(Array(4).fill('requestStripe'));
});

test.each([
  ['nobody has', [], ['requestStripe']],
  ['that has ended', [{ ...offer, product_name: 'Family', isActive: false }], ['requestStripe']],
  ['that runs', [{ ...offer, product_name: 'Family', isActive: true }], ['has it', 'to the list']],
])('a card subscription %s', async (_state, subscriptions, expected) => {
  const { log, pay } = open({}, subscriptions);
  await pay({ shareId: undefined, otherOrderData: { subscriptionPriceId: 'family' } });
  expect(log).toEqual(expected);
});

test.each([
  ['elsewhere closes the provider’s page as well', 'waiting', ['window closed', 'has it']],
  ['here leaves the patient on the way to the result', 'success', []],
])('a card subscription that was taken %s', async (_where, order, expected) => {
  const taken: Partial<CardSubscription>[] = [];
  const { log, owedPayments, pay, stored } = open({}, taken);
  stored.order = order;
  vi.stubGlobal('window', {
    open: () => ({ close: () => void log.push('window closed'), redirectProxy: { goto() {} } }),
  });
  await pay({ shareId: undefined, otherOrderData: { subscriptionPriceId: 'family' } });
  // Nothing has been bought yet, so this call must leave the window open.
  await owedPayments.onSubscribed();
  expect(log.splice(0)).toEqual(['requestStripe']);
  taken.push({ ...offer, product_name: 'Family', isActive: true });
  // Can be awaited until the window is dealt with, unlike `tell`, so no `settled` is needed.
  await owedPayments.onSubscribed();
  expect(log).toEqual(expected);
});

test.each<[string, Due]>([
  ['a card subscription', { otherOrderData: { subscriptionPriceId: 'family' } }],
  ['a script’s own order', {}],
])('%s can be paid before the code for doctors has loaded', async (_what, due) => {
  // No other service is supplied, so `ask` has to answer without waiting for the code for doctors
  // or reading a share.
  const subscriptionsService = { isSubscribed: async () => false } as never;
  expect(await new OwedPayments(createServices({ subscriptionsService })).ask(due)).toBe(true);
});

test('while nobody knows, nothing is ordered', async () => {
  const { log, pay, stored } = open({ associatedDoctor: {}, ...request(1) });
  stored.isReachable = false;
  await pay({ id: 'p1', paymentPurpose: purpose });
  // The failed read ends in a message, and the missing "requestStripe" shows that no order was
  // posted.
  expect(log).toEqual(['offline']);
});
