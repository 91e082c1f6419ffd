/*
 * Drives PaymentService.startPayment along its different roads: a page in a payment window, the
 * phone's browser, and payment by voucher or credit without a page. The fake window and the fake
 * services write to one log, so the tests check the order of the effects as well as their content.
 * beforeEach prepares a new log, window and clock, and start() builds a service on top of them. A
 * test can still change `opened` until it calls startPayment.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { texts } from '../localization';
import { fakeServices } from '../shell/fake-services';
import { RequestError } from '../shell/requests/request-error';
import type { PaymentProviderId } from './model/payment-order';
import { PaymentService } from './payment-service';

const PAGE = 'https://bank.example/pay/1';

/** Fake payment window. */
let opened: { redirectProxy?: { goto(url: string): void }; closed: boolean; close(): void } | null;
/**
 * The fakes look this variable up when they run, so a test may replace the array halfway and they
 * write to the new one.
 */
let log: string[];

beforeEach(() => {
  // Some tests wait for time limits, which pass only when the test moves this clock.
  vi.useFakeTimers();
  Object.assign(texts, { _language: 'de', doctorConsultation: 'Consultation', timeoutMessage: 'problem' });
  log = [];
  opened = {
    closed: false,
    redirectProxy: { goto: (url) => void log.push(`goto ${url}`) },
    close: () => void log.push('closed'),
  };
  vi.stubGlobal('vemoraPayment_lastOpenedWin', undefined);
  // push returns the new length, which is at least 1, so the expression goes on to `opened`, even
  // if that is null for a blocked window.
  vi.stubGlobal('window', { open: (url: string) => log.push(`window ${url}`) && opened });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/**
 * Builds the service on fakes and returns it with two probes. `bodies` holds what was posted.
 * `ask` answers whether the payment is still owed once an order has failed; it says yes until a
 * test changes it.
 */
function start({
  reply = async () => JSON.stringify(PAGE) as unknown,
  isNativeShell = false,
}: {
  reply?: (path: string, body: object) => Promise<unknown>;
  isNativeShell?: boolean;
} = {}) {
  const bodies: object[] = [];
  const ask = vi.fn(async () => true);
  const services = fakeServices({
    dialogs: { showMessage: async (message) => void log.push(`says ${(message as Error).message ?? message}`) },
    links: { openLink: (url, target) => void log.push(`${target} ${url}`) },
    loadingTool: { showLoading() {}, hideLoading() {}, guardSlowRead() {} },
    moduleService: {
      getModuleByName: () => ({ refreshThreadView: async (id: string) => void log.push(`refresh ${id}`) }) as never,
    },
    owedPayments: { ask, followWindow() {}, isOwed: async () => true },
    page: { isNativeShell },
    reports: { trackError() {} },
    requests: {
      postJSON: (async (path: string, body: object) => {
        log.push(path);
        // Copied, so that later changes to the order object don't alter what the test sees as
        // sent.
        bodies.push(structuredClone(body));
        return reply(path, body);
      }) as never,
    },
    user: { customData: {} },
    voucherService: {
      UseVoucher: async () => void log.push('voucher'),
      takeNewest: async () => void log.push('voucher read again'),
    },
  });
  return { ask, bodies, service: new PaymentService(services) };
}

test.each<[PaymentProviderId, string]>([
  ['stripe', 'requestStripe'],
  ['paymaya', 'requestPayMaya'],
  ['hyperpay', 'requestHyperPay'],
  ['1merchant', 'request1Merchant'],
  ['paypal', 'requestPayPal'],
  ['paymayawallet', 'requestPayMaya'],
])('%s: the window opens in the press, before the service is asked', async (provider, endpoint) => {
  const { bodies, service } = start();
  await service.startPayment(provider, { price: 20, currency: 'EUR' });
  expect(log).toEqual(['window /payment-redirect', endpoint, `goto ${PAGE}`]);
  expect(bodies[0]).toMatchObject({ price: 20, currency: 'EUR', language: 'de', description: 'Consultation' });
  // Only the wallet sets the field: for the other providers `false || undefined` gives undefined,
  // so the field must be missing rather than false.
  expect((bodies[0] as { isWalletPayment?: boolean }).isWalletPayment).toBe(provider === 'paymayawallet' || undefined);
});

test('ePay gets the signed order in its address, in Bulgarian whatever the language', async () => {
  const reply = async () => JSON.stringify({ url: 'https://epay.example/', encoded: 'a b=', checksum: '+1' });
  await start({ reply }).service.startPayment('epay', {});
  // The values must be escaped: a bare plus sign in a query is commonly read as a space, which
  // would change the checksum.
  expect(log.at(-1)).toBe('goto https://epay.example/?PAGE=paylogin&LANG=BG&ENCODED=a%20b%3D&CHECKSUM=%2B1');
});

test('on the phone the page opens in its browser', async () => {
  await start({ isNativeShell: true }).service.startPayment('stripe', {});
  // No window line comes first here: the address goes to openLink after the service has answered.
  expect(log).toEqual(['requestStripe', `_system ${PAGE}`]);
});

// Each row gives a name, a change to the fake window, the address in the reply, and the log after
// its first two lines, which are the window and the request.
test.each<[string, () => unknown, unknown, string[]]>([
  [
    'a blocked window is told at once',
    () => {
      opened = null;
    },
    PAGE,
    ['says problem'],
  ],
  ['a page that never loads ends after its time', () => delete opened!.redirectProxy, PAGE, ['closed', 'says problem']],
  ['a window that the patient has closed wants nothing', () => Object.assign(opened!, { closed: true }), PAGE, []],
  ['a script address goes nowhere', () => {}, 'javascript:alert(1)', ['closed', 'says problem']],
])('%s', async (_case, prepare, address, expected) => {
  prepare();
  const started = start({ reply: async () => address }).service.startPayment('stripe', {});
  // The payment isn't awaited before this, because with a stopped clock the wait for a page that
  // never loads would not end.
  await vi.advanceTimersByTimeAsync(6000);
  await started;
  expect(log.slice(2)).toEqual(expected);
});

test('an order that the service refuses closes the window and says why', async () => {
  const reply = () => Promise.reject(new RequestError('No connection', 0));
  await start({ reply }).service.startPayment('stripe', {});
  expect(log.slice(2)).toEqual(['closed', 'says No connection']);
});

test('a payment that begins anew closes the window where the last one was left', async () => {
  // This reply has no quotes, unlike the default one, so it also covers plain text in addressIn.
  const { service } = start({ reply: async () => PAGE });
  await service.startPayment('stripe', {});
  // Emptied so that only the second payment is compared; its first line is the closing of the old
  // window.
  log = [];
  await service.startPayment('paypal', {});
  expect(log).toEqual(['closed', 'window /payment-redirect', 'requestPayPal', `goto ${PAGE}`]);
});

// The columns are the status of the failed request, whether the payment is still owed afterwards,
// and the log after the request. With status 0 and nothing owed, `find` returns the voucher it has
// read again, so the payment counts as made and no message appears.
test.each([
  // The voucher may have been used up elsewhere, so it is reloaded.
  ['the service refuses', 400, true, ['says problem', 'voucher read again', 'refresh s1']],
  ['didn’t arrive', 0, true, ['says problem', 'refresh s1']],
  ['has paid, though the answer was lost', 0, false, ['voucher read again', 'refresh s1']],
])('a voucher that %s', async (_case, status, isOwed, expected) => {
  const { ask, service } = start({ reply: () => Promise.reject(new RequestError('problem', status)) });
  // Affects only the question after the failure. The check before sending uses isOwed, which stays
  // true, so the order goes out in each case.
  ask.mockResolvedValue(isOwed);
  await service.startPayment('subscription_credit', { shareId: 's1' });
  expect(log).toEqual(['useSubscriptionCredit', ...expected]);
});

// The second press asks for the same 16 hours or for 48. The same order ends silently, while a
// different one is told that the earlier try arrived.
test.each([
  [16, []],
  [48, [`says ${texts.earlierTryArrived}`]],
])('a payment for 16 hours that is late is made once, pressed again for %i', async (responseHours, told) => {
  const reply = () => Promise.reject(new RequestError('problem', 0, '', true));
  const { ask, service } = start({ reply });
  const pay = (hours: number) =>
    service.startPayment('subscription_credit', { shareId: 's1', otherOrderData: { responseHours: hours } });
  await pay(16);
  const again = pay(responseHours);
  await vi.advanceTimersByTimeAsync(5000);
  // From here the service reports the payment as no longer owed, as if the first try had arrived
  // late, while the second press is still waiting.
  ask.mockResolvedValue(false);
  await vi.runAllTimersAsync();
  await again;
  expect(log.slice(0, 4)).toEqual(['useSubscriptionCredit', 'says problem', 'refresh s1', 'voucher read again']);
  // The first two matching lines belong to the first press. A second payment would add another
  // line that starts with "use" and fail the comparison.
  expect(log.filter((line) => line.startsWith('says') || line.startsWith('use')).slice(2)).toEqual(told);
});

test('a second press while a voucher or a credit pays uses no second one', async () => {
  const { service } = start({ reply: async () => ({}) });
  const order = { shareId: 's1' };
  // Both calls start before either finishes, so the second finds `s1` among the orders being
  // settled and returns.
  await Promise.all([
    service.startPayment('subscription_credit', order),
    service.startPayment('subscription_credit', order),
  ]);
  expect(log).toEqual(['useSubscriptionCredit', 'refresh s1']);
  // Works only if `s1` was released after the conversation was refreshed; otherwise this payment
  // would be dropped without a message.
  await service.startPayment('vemoravoucher', order);
  expect(log.slice(2)).toEqual(['voucher', 'refresh s1']);
});
