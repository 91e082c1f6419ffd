/*
 * Tests payments from the order to the stored result. `service.inject` plays the patient's
 * application, and `providers.inject` plays the payment provider's page. A typical test places an
 * order, takes the path of the provider's page from the returned address, presses an answer there
 * and reads the share again. The patients and the share are created once for all tests, so
 * payments of earlier tests remain, and tests that need a certain state set it first.
 */
import type { FastifyInstance, FastifyReply } from 'fastify';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { StoredShare } from '../../src/doctors';
import type { ThreadMessage } from '../../src/messages';
import type { PaymentOrder } from '../../src/payments';
import type { TestPatient } from '../control/contract';
import { cancel, findBooked } from '../partner/appointments';
import { createService } from '../server';
import { World } from '../world';
import { createProviderSite } from './provider-site';

/**
 * `ordersOf` keeps one set of orders for each `World`, so both sites must get this same object for
 * the provider's page to find what the service has placed.
 */
const world = new World();
let service: FastifyInstance;
let providers: FastifyInstance;
let patient: TestPatient;
let other: TestPatient;
let share: StoredShare;

const newPatient = async (): Promise<TestPatient> =>
  (await service.inject({ method: 'POST', url: '/control/patients', payload: { answerTime: 0 } })).json();
const headersOf = ({ securityKey, session }: TestPatient) => ({
  'x-vemora-session': session,
  'x-vemora-user-key': securityKey.privateKey,
});

beforeAll(async () => {
  // Minimal page of the application. The service puts its values in place of `{}`, and the test
  // about another patient's order reads them from there.
  const page = '<script type="application/json" id="values">{}</script>';
  const send = async (_request: unknown, reply: FastifyReply) => Boolean(await reply.type('text/html').send(page));
  service = await createService(() => ({ send }), world);
  providers = createProviderSite(world);
  [patient, other] = [await newPatient(), await newPatient()];
  [share] = (await service.inject({ url: '/api/v1/share/all', headers: headersOf(patient) })).json();
});
afterAll(async () => {
  await service.close();
  await providers.close();
});

const payments = async () => {
  const reply = await service.inject({ url: `/api/v1/share/one/${share._id}`, headers: headersOf(patient) });
  return reply.json<StoredShare>().payments ?? [];
};
/**
 * `fields` come last and can also remove a default: `shareId: undefined` disappears from the JSON,
 * which makes the order one without a share.
 */
const order = (fields: PaymentOrder): PaymentOrder => ({
  price: 20,
  currency: 'EUR',
  shareId: String(share._id),
  ...fields,
});
const post = (operation: string, payload: object) =>
  service.inject({ method: 'POST', url: `/api/v1/${operation}`, headers: headersOf(patient), payload });
/**
 * The result depends on the operation: `requestStripe` and `requestPayPal` give an address,
 * `requestBorica` an object with `orderId` and `url`, and `requestEpay` one with `encoded` and
 * `checksum`.
 */
const place = async (operation: string, fields: PaymentOrder = {}) => (await post(operation, order(fields))).json();
const doctorAsks = async (): Promise<ThreadMessage[]> => {
  const payload = { kind: 'payment', shareId: share._id };
  return (await service.inject({ method: 'POST', url: `/control/patients/${patient.id}/messages`, payload })).json();
};
const press = (path: string, answer: string) => providers.inject({ method: 'POST', url: path, payload: { answer } });

test('two presses on the provider’s page charge once, also after a refusal', async () => {
  const before = (await payments()).length;
  const { pathname } = new URL(await place('requestStripe'));
  // A refusal leaves the order open, so the first `success` still completes it. After that,
  // `answer` returns at once: the second `success` adds no payment, and `cancel` doesn't undo the
  // first.
  for (const answer of ['fail', 'success', 'success', 'cancel']) await press(pathname, answer);
  expect(await payments()).toHaveLength(before + 1);
});

test('a deposit is deducted from what the doctor asks for next, until a request has used it', async () => {
  const paid = async (operation: string, fields: PaymentOrder) =>
    press(new URL(await place(operation, fields)).pathname, 'success');
  // Removes payments of earlier tests, so that the deposit of 15 is the only one. `control` is
  // declared further down, which works because test bodies run after the whole module has been
  // evaluated.
  await control('PUT', `records/share/${share._id}`, { payments: [] });
  await paid('requestStripe', { price: 15, paymentPurpose: 'doctorDepositPayment' });
  const [first] = await doctorAsks();
  const { availableDeposit, id, price, requestPrice } = first!.paymentMessage!;
  // `requestPrice` is the full price and `price` what remains after the deposit: a request for 50
  // would ask for 35.
  expect([requestPrice! - price!, availableDeposit]).toEqual([15, { price: 15, currency: 'EUR' }]);
  await paid('requestStripe', { id, price, paymentPurpose: 'doctorConsultationPayment' });
  const [next] = await doctorAsks();
  expect(next!.paymentMessage).toMatchObject({ price: requestPrice });
  // Needs its own check, because `toMatchObject` ignores additional properties.
  expect(next!.paymentMessage).not.toHaveProperty('availableDeposit');
});

/** Changes data of the patient in a way that only tests can. */
const control = (method: 'POST' | 'PATCH' | 'PUT', path: string, payload: object) =>
  service.inject({ method, url: `/control/patients/${patient.id}/${path}`, payload });
const changeShare = (fields: object) => control('PUT', `records/share/${share._id}`, fields);
const current = async () =>
  (await service.inject({ url: `/api/v1/share/one/${share._id}`, headers: headersOf(patient) })).json<StoredShare>();

test.each([[null], [{ responseHours: 16 }]])(
  'an answer is promised for a time only when one was chosen: %j',
  async (otherOrderData) => {
    // Without older payments, `payments.at(-1)` below can only be the one made here. If it failed,
    // the test would throw instead of reading the payment of the previous row.
    await changeShare({ payments: [] });
    const address = await place('requestStripe', { paymentPurpose: 'doctorFullPrepayment', otherOrderData });
    await press(new URL(address).pathname, 'success');
    const { doctorPrepayment, payments } = await current();
    const ends = [doctorPrepayment, payments!.at(-1)].map((fact) => Boolean(fact!.paymentEndDate));
    expect(ends).toEqual(otherOrderData ? [true, true] : [false, false]);
  },
);

const purpose = 'doctorConsultationPayment';
const plan = (months: number) => ({ months, consultations: months, price: { price: 100, currency: 'EUR' } });

// The rows contain functions, because the table is evaluated before `beforeAll` has created the
// patient and the share. Each function makes something payable and returns the order for it.
test.each<[string, () => Promise<PaymentOrder>]>([
  [
    'a doctor’s request',
    async () => {
      const [request] = await doctorAsks();
      return { id: request!.paymentMessage!.id, paymentPurpose: purpose };
    },
  ],
  [
    'a consultation beforehand',
    async () => {
      // A prepayment that is still running would make `isOwed` return false for this order.
      await changeShare({ payments: [] });
      return { paymentPurpose: 'doctorFullPrepayment' };
    },
  ],
  [
    'an appointment by video',
    async () => {
      await control('POST', 'messages', { kind: 'unpaidAppointment', shareId: share._id });
      return {
        paymentPurpose: purpose,
        otherOrderData: { payForApt: (await current()).ordavioAppointments!.at(-1)!.od_id },
      };
    },
  ],
  [
    'a doctor’s plan',
    async () => {
      // `null`, because JSON leaves out a field that is `undefined`, and the request would then
      // not mention the subscription.
      await changeShare({ currentSubscription: null });
      return { paymentPurpose: 'doctorSubscriptionPayment', otherOrderData: { paidSubscriptionPlan: plan(3) } };
    },
  ],
  [
    'a waiting case',
    async () => {
      // Both fields are needed. Without `isVemoraRequest`, `isOwed` regards a consultation payment
      // without an `id` as always owed; with it, `waitPaymentCase` decides.
      await changeShare({ waitPaymentCase: true, isVemoraRequest: true });
      return { paymentPurpose: purpose };
    },
  ],
  [
    'a card subscription',
    async () => ({ shareId: undefined, otherOrderData: { subscriptionPriceId: 'family-quarter', noShareOrder: true } }),
  ],
])(
  '%s is paid once, from two pages that were open for it, and whoever names it can’t order it any more',
  async (_what, ask) => {
    const wanted = await ask();
    // Both orders are placed before either is paid, so `wasOwed` is true for both. Paying one
    // makes `isOwed` false, and `answer` then completes nothing for the other. The local `other`
    // hides the patient of that name.
    const [one, other] = [await place('requestStripe', wanted), await place('requestPayPal', wanted)];
    // The share alone wouldn't do, because the order for the card subscription names no share.
    const state = async () => [
      await current(),
      (await service.inject({ url: '/api/v1/subscriptions', headers: headersOf(patient) })).json(),
    ];
    const before = await state();
    await press(new URL(other).pathname, 'success');
    const paid = await state();
    // Without this check, payments without any effect would also pass the comparison that follows
    // the second press.
    expect(paid).not.toEqual(before);
    const reply = await press(new URL(one).pathname, 'success');
    expect(reply.headers.location).toContain('/payment-result/order');
    expect(await state()).toEqual(paid);
    const again = await post('requestStripe', order(wanted));
    // Orders with an `id` or details say what they are for, so `isSettled` recognizes them as
    // paid. The consultation beforehand and the waiting case have neither and continue below.
    if (wanted.id || wanted.otherOrderData) {
      expect([again.statusCode, again.body]).toEqual([400, 'This has been paid or declined already.']);
      return;
    }
    // The second payment is accepted, because a clinic's script may sell the same service several times.
    await press(new URL(again.json()).pathname, 'success');
    // The repeated order was placed with `wasOwed` false, so `answer` doesn't take it for a
    // duplicate and adds one more payment.
    expect((await current()).payments).toHaveLength((paid[0].payments?.length ?? 0) + 1);
  },
);

const voucher = async () =>
  (await service.inject({ url: '/api/v1/getPatientVoucher', headers: headersOf(patient) })).json().voucher;
/**
 * Expires a day (86,400,000 ms) after the start, so it stays valid while the tests run.
 */
const currentSubscription = {
  planConsultations: 3,
  planMonths: 3,
  remainingCount: 3,
  date: new Date().toISOString(),
  expiryDate: new Date(Date.now() + 86_400_000).toISOString(),
  subscriptionPrice: { price: 130, currency: 'EUR' },
};

test.each([
  ['by card', 'requestStripe', 20, 'Second opinion by video', { amount: 20, currency: 'EUR' }],
  ['by voucher', 'usePatientVoucher', 0, 'Second opinion by video · paid with Vemora voucher', undefined],
  ['by a plan', 'useSubscriptionCredit', 0, 'Second opinion by video · paid via subscription', undefined],
])(
  'an appointment paid %s says so on its one card, and its cancellation gives back what was taken',
  async (_how, operation, price, aptVideoDesc, paymentRefund) => {
    await changeShare({ currentSubscription, waitPaymentCase: false });
    const left = async () => [(await voucher()).remainingCount, (await current()).currentSubscription!.remainingCount];
    const before = await left();
    await control('POST', 'messages', { kind: 'unpaidAppointment', shareId: share._id });
    const { od_id } = (await current()).ordavioAppointments!.at(-1)!;
    const reply = await post(operation, order({ paymentPurpose: purpose, otherOrderData: { payForApt: od_id } }));
    // A voucher or plan pays within the request itself. Only the card needs a press on the
    // provider's page.
    if (operation === 'requestStripe') await press(new URL(reply.json()).pathname, 'success');
    const appointments = async () => (await current()).ordavioAppointments!.filter((one) => one.od_id === od_id);
    const aptVideoPrice = { price, sign: 'EUR' };
    // `toMatchObject` also compares the length of arrays, so an unpaid card left beside the paid
    // one would fail here.
    expect(await appointments()).toMatchObject([
      { videoPaid: true, videoPendingPay: false, aptVideoPrice, aptVideoDesc },
    ]);
    // Joined to strings, because `===` on two arrays compares only their identity. If a voucher
    // goes from 5 to 4, "5,3" becomes "4,3" and the comparison is false, as is `price > 0`. A
    // payment by card changes neither count.
    expect((await left()).join() === before.join()).toBe(price > 0);

    // `refund` looks up the credit in a `WeakMap` by the patient object, so the very object that
    // paid is needed here, not a copy from a reply.
    const owner = world.patients.get(patient.id)!;
    cancel(owner, findBooked(owner, od_id)!);
    const [cancelled, ...others] = await appointments();
    expect(others).toEqual([]);
    expect(cancelled).toMatchObject({ aptCanceled: true, videoPaid: false });
    // After a voucher or plan, `refund` returns the credit instead of an amount, so the field must
    // be missing.
    expect(cancelled!.paymentRefund).toEqual(paymentRefund);
    expect(cancelled!.aptVideoDesc).toContain(
      paymentRefund ? 'Second opinion by video' : 'You have your consultation back',
    );
    expect(await left()).toEqual(before);
  },
);

test.each([
  [{ expired: true }, 'Your voucher has expired.'],
  [{ remainingCount: 0 }, 'Your voucher has no consultations left.'],
])('a voucher with %j is refused for that', async (fields, reason) => {
  const usable = await voucher();
  await control('PATCH', '', { customData: { patientVoucher: { ...usable, ...fields } } });
  const [request] = await doctorAsks();
  const reply = await post('usePatientVoucher', order({ id: request!.paymentMessage!.id }));
  expect([reply.statusCode, reply.body]).toEqual([400, reason]);
  // Restores the voucher, because the next test needs one with consultations left.
  await control('PATCH', '', { customData: { patientVoucher: usable } });
});

test('a voucher that is sent again for the same request isn’t used again', async () => {
  const [request] = await doctorAsks();
  const { id } = request!.paymentMessage!;
  const use = () =>
    service.inject({
      method: 'POST',
      url: '/api/v1/usePatientVoucher',
      headers: headersOf(patient),
      payload: order({ id }),
    });
  const { remainingCount } = await voucher();
  // The elements are evaluated one after the other, so the second request starts after the first
  // has finished. Both succeed, and only the count shows that one consultation was used.
  expect([(await use()).statusCode, (await use()).statusCode]).toEqual([200, 200]);
  expect((await voucher()).remainingCount).toBe(remainingCount - 1);
});

test('nobody learns of another patient’s order', async () => {
  const { orderId, url } = await place('requestBorica');
  await press(new URL(url).pathname, 'success');
  const check = (headers: Record<string, string>) =>
    service.inject({ url: `/check-order?orderId=${orderId}`, headers });
  expect((await check(headersOf(patient))).body).toBe('success');
  expect((await check(headersOf(other))).body).toBe('waiting');
  const told = async (headers: Record<string, string>) => {
    const page = await service.inject({ url: `/payment-result/order?orderId=${orderId}`, headers });
    // The expression works because the page is a single line with one element: `.` doesn't match
    // line breaks, and the greedy `.*` runs to the last `<`.
    return JSON.parse(/>(.*)</.exec(page.body)![1]!);
  };
  expect(await told(headersOf(patient))).toEqual({ status: 'success', message: expect.stringContaining('€20') });
  expect(await told(headersOf(other))).toEqual({ status: '', message: '' });
});

test('ePay takes only orders that the service has signed', async () => {
  const { checksum, encoded } = await place('requestEpay');
  // Both calls send the same order, so only the checksum can make the difference.
  const open = (CHECKSUM: string) => providers.inject({ url: '/epay', query: { ENCODED: encoded, CHECKSUM } });
  expect([(await open(checksum)).statusCode, (await open('x')).statusCode]).toEqual([200, 400]);
});
