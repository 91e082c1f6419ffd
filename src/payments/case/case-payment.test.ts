/*
 * Exercises the payment step of a case, first by itself through `open`, then as `CasePayments`
 * drives it for a case that already waits for its payment. Requests, dialogs and the start of a
 * payment are mocks, while the price service, the provider choice and both classes under test are
 * real, so discounts and written prices are computed. Answers arrive asynchronously, so a test
 * acts, awaits `settled`, and then reads the step or the mocks. The mocks are shared by all tests,
 * and each test starts with them reset to default answers that it may replace.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { texts } from '../../localization';
import { fakeServices } from '../../shell/fake-services';
import { RequestError } from '../../shell/requests/request-error';
import { FakeStorage } from '../../shell/storage/fake-storage';
import { PriceService, type PromoCode } from '../price-service';
import { getAllowedProviders } from '../providers/allowed-providers';
import { AskPaymentViewModel } from './ask-payment-view-model';
import { CasePayments } from './case-payments';
import { askPaymentView } from './view';

/**
 * The order matters: the first entry is the regular price, the second the price of an urgent
 * reply.
 */
type Prices = { originalAmount: number; originalCurrency: string }[];

const [post, get, start, done] = [vi.fn(), vi.fn(), vi.fn(), vi.fn()];
const [refresh, showMessage, leave] = [vi.fn(), vi.fn(), vi.fn()];
const requests = { postJSON: post, getJSON: get };
const services = fakeServices({
  dialogs: { showMessage },
  loadingTool: { guardSlowRead() {} },
  moduleService: { getModuleByName: () => ({ refreshThreadView: refresh }) as never },
  owedPayments: { follow: () => () => {}, followWindow() {}, ask: async () => true },
  page: { isNativeShell: false },
  paymentService: {
    // Uses the real rules with empty custom data, which is how an order here comes to name
    // "borica".
    getAllowedProviders: (location) => getAllowedProviders(location, {}),
    // Without a window, `CasePayments` has nothing to follow after the start and nothing to close
    // on a cancel.
    preparePaymentWindow: () => undefined,
    startPayment: start,
  },
  priceService: new PriceService(fakeServices({ requests })),
  reports: { getTrackDetails: () => '', trackEvent() {}, trackError() {} },
  requests,
  user: { id: 'martha' },
  viewService: { leave, navigateToView: (() => {}) as never, showLoading: (_view, work) => void work.catch(() => {}) },
});

/**
 * An urgent reply costs half as much again: 20 gives 20 and 30, and 21 gives 21 and 31.5.
 */
const pricesIn = (currency: string, regular: number): Prices =>
  [regular, regular * 1.5].map((originalAmount) => ({ originalAmount, originalCurrency: currency }));
/**
 * A timer fires only after the promise callbacks that are already due, including those that they
 * queue, so whole chains of answered requests are finished by then.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve));

beforeEach(() => {
  // Also drops implementations, so the default answers must be set after this line.
  vi.resetAllMocks();
  vi.stubGlobal('localStorage', new FakeStorage());
  get.mockResolvedValue({});
  texts._language = 'en';
  post.mockImplementation(async (path: string, { code, currency }: { code: string; currency: string }) => {
    if (path === 'getCasePrices') return pricesIn(currency, 20);
    // An unknown code gets an empty answer without a discount, which the step has to treat as "not
    // found".
    if (path === 'validatePromoCode')
      return { FRIEND: { code, discount: 100 }, TEN: { code, discount: 10 } }[code] ?? {};
    return {};
  });
});

/**
 * A test that opens the step twice passes its own context, because the default is a new object on
 * each call.
 */
async function open(context = { specialty: 4, specialtyText: 'Dermatology', language: 'en' }) {
  const step = new AskPaymentViewModel(services);
  step.bind('done', done);
  step.load(askPaymentView, context);
  await settled();
  return step;
}

async function enterCode(step: AskPaymentViewModel, code: string) {
  // The spaces must be trimmed by the step, since the mocked answer is looked up by the exact
  // code.
  step.codeText = ` ${code} `;
  step.onCodeEntered();
  await settled();
}

test('after two quick changes of the currency, what is shown is what is ordered', async () => {
  const step = await open();
  const answers: Record<string, (prices: Prices) => void> = {};
  // Keeps each request open until the test calls the function stored under its currency, so that
  // the answers can arrive in the reverse order.
  post.mockImplementation(
    (_path, { currency }) =>
      new Promise((resolve) => {
        answers[currency] = resolve;
      }),
  );
  step.selectCurrency('BGN');
  step.selectCurrency('EUR');
  // Pressed while no price for the new currency is known. This must neither order at the old price
  // nor be remembered for later, which is checked after both answers are in.
  step.continueToPay();
  answers.EUR!(pricesIn('EUR', 21));
  await settled();
  // The late answer to the abandoned choice must not replace the 21 euros that are already shown.
  answers.BGN!(pricesIn('BGN', 40));
  await settled();
  expect(step.prices[0]!.price).toContain('21');
  expect(done).not.toHaveBeenCalled();
  step.continueToPay();
  expect(done.mock.lastCall![0].result.caseTransaction).toMatchObject({
    price: 21,
    currency: 'EUR',
    provider: 'borica',
  });
});

test('a price is written in the currency in which it is taken, whichever was chosen', async () => {
  const step = await open();
  // Answers in euros whatever currency is requested, unlike the default mock.
  post.mockResolvedValue(pricesIn('EUR', 21));
  step.selectCurrency('BGN');
  await settled();
  expect(step.prices.map(({ price }) => price)).toEqual(['€21', '€31.50']);
  // Set directly, without a request, so the shown price has to follow at once: 21 less 10 % is
  // 18.90.
  step.promoCode = { code: 'TEN', discount: 10 };
  expect(step.prices[0]).toEqual({ price: '€18.90', before: '€21' });
});

test('a promo code lowers what is shown, and goes with the order; the price before it stays the order’s', async () => {
  const step = await open();
  await enterCode(step, 'WRONG');
  expect(step.problemWith('codeText')).toBe(texts.codeNotFound);
  await enterCode(step, 'TEN');
  step.selectResponseTime(true);
  expect(step.prices).toEqual([
    { price: '€18', before: '€20' },
    { price: '€27', before: '€30' },
  ]);
  // An incomplete address has to hold the order back; the same press works once it is corrected.
  step.email = 'martha@';
  step.continueToPay();
  expect(done).not.toHaveBeenCalled();
  step.email = 'martha@example.com';
  step.continueToPay();
  // The order carries the urgent price of 30 before the discount, not the 27 on the screen, and
  // names the code beside it.
  expect(done.mock.lastCall![0].result).toMatchObject({
    urgent: true,
    promoCode: 'TEN',
    isPaymentOrder: true,
    isFreeCase: false,
    caseTransaction: { price: 30, currency: 'EUR' },
  });
  expect(get).toHaveBeenCalledWith('deletePromoCode?code=TEN');
});

test('whoever goes back to add to the message finds the same price again', async () => {
  const context = { specialty: 4, specialtyText: 'Dermatology', language: 'en' };
  // Both steps get this same context and the same storage. The second step is a new object, so it
  // can know the earlier choices only through these.
  const step = await open(context);
  await enterCode(step, 'TEN');
  step.selectCurrency('USD');
  step.selectResponseTime(true);
  step.email = 'martha@example.com';
  step.onNavigateBack();
  const again = await open(context);
  expect(again.prices).toEqual([
    { price: '$18', before: '$20' },
    { price: '$27', before: '$30' },
  ]);
  again.continueToPay();
  expect(done.mock.lastCall![0].result).toMatchObject({ urgent: true, email: 'martha@example.com', promoCode: 'TEN' });
});

test('a code that pays everything leaves nothing to order, until it is removed', async () => {
  const step = await open();
  await enterCode(step, 'FRIEND');
  // With a discount of 100 the case is submitted as free, and the result says that there is no
  // payment to order.
  step.submitFreeCase();
  expect(done.mock.lastCall![0].result).toMatchObject({ isFreeCase: true, isPaymentOrder: false, promoCode: 'FRIEND' });
  step.removeCode();
  await settled();
  expect([step.isFreeCase, step.prices[0]]).toEqual([false, { price: '€20' }]);
});

// The last three columns count the started payments, the reloads of the conversation and the
// messages after the first attempt. A free case starts no payment, and a lost connection leads to
// a message before anything is reloaded or paid.
test.each([
  ['', false, 1, 1, 0],
  ['', true, 0, 0, 1],
  ['FRIEND', false, 0, 1, 0],
  ['FRIEND', true, 0, 0, 1],
])('a case that waits, code "%s", connection lost %s', async (code, isLost, payments, refreshes, messages) => {
  const casePayments = new CasePayments(services);
  const step = casePayments.createStep();
  // Makes `payWaiting` use the step that the test holds. The step has to be created first, because
  // the spy replaces the method.
  vi.spyOn(casePayments, 'createStep').mockReturnValue(step);
  const requestData = { specialty: 4, language: 'en' };
  casePayments.payWaiting({ _id: 's1', requestUrgent: true, currency: 'EUR', requestData } as never);
  await settled();
  expect([step.currency, step.urgentSelected]).toEqual(['EUR', true]);
  if (code) await enterCode(step, code);
  // Queued only now, because loading the prices and checking the code also use `post` and would
  // have consumed the rejection.
  if (isLost) post.mockRejectedValueOnce(new Error('offline'));
  const pay = () => (code ? step.submitFreeCase() : step.continueToPay());
  pay();
  // The second press comes while the first is still being stored, and must not add a payment,
  // reload or message.
  pay();
  await settled();
  expect(post.mock.lastCall).toEqual([
    'updateCasePaid',
    expect.objectContaining({ shareId: 's1', urgent: true, requestData: { ...requestData, urgent: true } }),
  ]);
  expect([start, refresh, showMessage].map(({ mock }) => mock.calls.length)).toEqual([payments, refreshes, messages]);
  expect(leave).toHaveBeenCalledTimes(isLost ? 0 : 1);
  // The step still has everything that the patient has entered, so another press is enough.
  if (isLost) pay();
  await settled();
  expect(leave).toHaveBeenCalledTimes(1);
  // The case was sent as urgent, so 30 is due and not the regular 20.
  if (!code) expect(start.mock.lastCall![1]).toMatchObject({ price: 30, currency: 'EUR', shareId: 's1' });
});

test('whoever steps back while the choice for a waiting case is stored finds it in the conversation, and pays nothing', async () => {
  const casePayments = new CasePayments(services);
  const step = casePayments.createStep();
  vi.spyOn(casePayments, 'createStep').mockReturnValue(step);
  casePayments.payWaiting({ _id: 's3', currency: 'EUR', requestData: { specialty: 4, language: 'en' } } as never);
  await settled();
  step.selectResponseTime(true);
  step.continueToPay();
  // Leaves before the update is answered. The update itself goes on, so the conversation is still
  // reloaded, but the payment must not start.
  step.onNavigateBack();
  expect(refresh).not.toHaveBeenCalled();
  await settled();
  expect([refresh.mock.calls, start.mock.calls]).toEqual([[['s3']], []]);
});

test.each([false, true])(
  'another response time goes out when the first can’t arrive any more, and only then it is paid; the first came with a new case: %s',
  async (isNew) => {
    const casePayments = new CasePayments(services);
    const step = casePayments.createStep();
    vi.spyOn(casePayments, 'createStep').mockReturnValue(step);
    const share = { _id: 's2', currency: 'EUR', requestData: { specialty: 4, language: 'en' } } as never;
    casePayments.payWaiting(share);
    await settled();
    let arrive = () => {};
    const arrival = new Promise<void>((resolve) => {
      arrive = resolve;
    });
    // Set after the prices have loaded, so that it hits the first update. That request failed for
    // the patient but may still reach the server until `arrival` resolves.
    post.mockRejectedValueOnce(new RequestError('too slow', 0, '', true, arrival));
    // Both ways go through `choose`, so they share the queue that keeps the updates of one case in
    // order.
    if (isNew) await expect(casePayments.choose(share, { urgent: false })).rejects.toThrow('too slow');
    else step.continueToPay();
    await settled();
    step.selectResponseTime(true);
    step.continueToPay();
    await settled();
    // The last request is still the first choice: the urgent one is held back, and nothing is paid
    // meanwhile.
    expect([post.mock.lastCall![1].urgent, start.mock.calls]).toEqual([false, []]);
    arrive();
    await settled();
    expect([post.mock.lastCall![1].urgent, start.mock.calls.length]).toEqual([true, 1]);
  },
);

test('a case that waits for its payment has its own price on each device, until the patient removes the code', async () => {
  const casePayments = new CasePayments(services);
  const steps: AskPaymentViewModel[] = [];
  // Bound before the spy is installed; otherwise the mock would call itself without end.
  const createStep = casePayments.createStep.bind(casePayments);
  vi.spyOn(casePayments, 'createStep').mockImplementation(() => {
    steps.push(createStep());
    return steps.at(-1)!;
  });
  const waiting = { _id: 's1', currency: 'EUR', requestData: { specialty: 4, language: 'en' } };
  // Opens the waiting case anew, as another device would, and returns the price shown and the code
  // sent when the patient pays.
  const pay = async (promoCode?: PromoCode, act?: (step: AskPaymentViewModel) => void) => {
    casePayments.payWaiting({ ...waiting, promoCode } as never);
    await settled();
    const step = steps.at(-1)!;
    act?.(step);
    await settled();
    const { price } = step.prices[0]!;
    step.continueToPay();
    await settled();
    return [price, post.mock.lastCall![1].promoCode];
  };
  const ten = { code: 'TEN', discount: 10 };
  expect(await pay(ten)).toEqual(['€18', 'TEN']);
  // A removed code is sent as an empty string and not left out, because `choose` fills in that
  // default.
  expect(await pay(ten, (step) => step.removeCode())).toEqual(['€20', '']);
  expect(await pay()).toEqual(['€20', '']);
});
