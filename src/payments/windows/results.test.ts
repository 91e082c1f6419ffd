/*
 * Checks what happens in the application when a payment ends, both through `createPaymentReady`
 * and through `BoricaPayments`. The fake services and windows write a word to the shared `log`
 * when they are called, and the tests compare that log with the expected words. `log` and `shown`
 * are set anew before each test, while the `services` object is shared by all of them.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { texts } from '../../localization';
import { fakeServices } from '../../shell/fake-services';
import type { ViewId } from '../../shell/navigation/view-service';
import { RequestError } from '../../shell/requests/request-error';
import { addSubscriptionView, subscriptionsView } from '../subscriptions/views';
import { BoricaPayments } from './borica-payments';
import { createPaymentReady } from './payment-ready';
import type { PaymentWindow } from './payment-window';

let log: string[];
/**
 * The fake view service reads this at each call, so a test can change it after `services` has been
 * built.
 */
let shown: ViewId;

beforeEach(() => {
  [log, shown] = [[], 'threadView'];
  texts.transactionErrors = { ...texts.transactionErrors, expired_card: 'expired' };
  texts.transactionSystemError = 'bank problem';
  texts.payPalFail = 'refused';
  // `createPaymentReady` adds to an existing `dataLayer`, so a success from an earlier test would
  // otherwise be counted again.
  vi.stubGlobal('dataLayer', undefined);
});

const services = fakeServices({
  dialogs: { showMessage: async (text) => void log.push(String(text)) },
  featureParts: { ready: async () => {} },
  loadingTool: { showLoading() {}, hideLoading() {} },
  messageController: { refresh: async () => void log.push('refresh') },
  moduleService: {
    getModuleByName: () =>
      ({
        // The id in the log tells a refresh of one conversation from a general check for new
        // messages.
        refreshThreadView: async (id: string) => void log.push(`refresh ${id}`),
        checkForNewMessages: async () => void log.push('refresh'),
      }) as never,
  },
  page: { isNativeShell: false },
  reports: { getTrackDetails: () => '', trackEvent() {}, trackError: (error) => void log.push(String(error)) },
  requests: { postJSON: async () => ({ url: 'https://bank.example/', orderId: 7 }) as never },
  subscriptionViewModel: {
    loadSubscriptions: async () => void log.push('subscriptions'),
    comeBack: () => void log.push('to subscriptions'),
  },
  viewService: { getCurrentViewId: () => shown },
});

const windowAt = (pathname: string) => ({ location: { pathname }, close: () => void log.push('closed') });

// Columns: status, path of the payment window, current view, expected log. The path decides
// whether the window is closed, and the view decides what happens to the subscriptions.
test.each<[string, string, ViewId, string[]]>([
  ['success', '/payment-result/order', 'threadView', ['closed', 'refresh']],
  ['success', '/hyperpay-result/1', 'threadView', ['refresh']],
  // This result page stays open, and shows the error itself.
  ['fail', '/1merchant-result/fail', 'threadView', ['refresh']],
  ['fail', '/payment-result/order', 'threadView', ['closed', 'refused', 'refresh']],
  ['fail', '/payment-result/order', addSubscriptionView.viewId, ['closed', 'refused', 'refresh']],
  ['cancel', '/payment-result/order', addSubscriptionView.viewId, ['closed', 'refresh']],
  ['', '/payment-result/order', subscriptionsView.viewId, ['subscriptions', 'closed', 'refresh']],
  ['success', '/payment-result/order', addSubscriptionView.viewId, ['to subscriptions', 'closed', 'refresh']],
])('"%s" from %s', async (status, path, view, expected) => {
  shown = view;
  vi.stubGlobal('vemoraPayment_lastOpenedWin', windowAt(path));
  await createPaymentReady(services)(status);
  // Sorted, because the table states which calls happen and how often, but not their order.
  expect([...log].sort()).toEqual([...expected].sort());
  expect((globalThis as { dataLayer?: object[] }).dataLayer).toEqual(
    status === 'success' ? [{ event: 'payment_success' }] : undefined,
  );
});

test('a success that is reported twice counts once, and the conversations are read once', async () => {
  vi.stubGlobal('vemoraPayment_lastOpenedWin', windowAt('/hyperpay-result/1'));
  // One function has to serve both calls, since it keeps the running refresh and the window
  // already counted in its closure.
  const onPaymentReady = createPaymentReady(services);
  await Promise.all([onPaymentReady('success'), onPaymentReady('success')]);
  expect(log).toEqual(['refresh']);
  expect((globalThis as { dataLayer?: object[] }).dataLayer).toHaveLength(1);
});

async function borica() {
  const payments = new BoricaPayments(services);
  const window = { open: () => void log.push('bank'), close: () => void log.push('closed') };
  await payments.openPaymentWindow({ shareId: 's1', price: 20 }, window as unknown as PaymentWindow);
  // Drops the word "bank" that opening the window has logged, so the tests see only what the
  // result causes.
  log.length = 0;
  return payments;
}

test('a payment by the bank that is refused isn’t told as a lost connection', async () => {
  const refused = new RequestError('This has been paid or declined already.', 400);
  // Rejects a single request; later ones get the normal reply again.
  vi.spyOn(services.requests, 'postJSON').mockRejectedValueOnce(refused);
  const window = { open() {}, close() {} } as unknown as PaymentWindow;
  await new BoricaPayments(services).openPaymentWindow({ shareId: 's1', price: 20 }, window);
  // The dialog receives the error itself, so its string form has to be the bare message, without
  // the name of a class.
  expect(log).toEqual([refused.message]);
});

// `toString` is a name that plain objects inherit. A lookup that accepted inherited names would
// find a function instead of falling back to the general text.
test.each([
  ['success', '', ['closed', 'refresh s1']],
  ['fail', 'expired_card', ['closed', 'expired']],
  ['fail', 'toString', ['closed', 'bank problem']],
  ['cancel', '', ['closed']],
])('the bank answers "%s" with "%s", perhaps twice', async (status, errorKey, expected) => {
  const payments = await borica();
  await payments.onPaymentResponseWeb(status, { orderId: '7', errorKey });
  // The first result has marked the payment as over, so this one must add nothing to the log.
  await payments.onPaymentResponseWeb(status, { orderId: '7', errorKey });
  expect(log).toEqual(expected);
});

test('the result of another order changes nothing; one after a reload is a hint to read again', async () => {
  await (await borica()).onPaymentResponseWeb('success', { orderId: '8' });
  expect(log).toEqual([]);
  // A new instance knows no payment, so it accepts order 7 without comparing ids. It also has no
  // window to close and no `shareId`, which leaves the general check: "refresh" instead of
  // "refresh s1".
  await new BoricaPayments(services).onPaymentResponseWeb('success', { orderId: '7' });
  expect(log).toEqual(['refresh']);
});
