// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { completeConfiguration } from '../../config';
import type { DoctorRecord, Share } from '../../doctors';
import { scheduledDatesHelper, texts } from '../../localization';
import { homeTable } from '../../localization/texts/tables';
import type { PaymentMessage, SharePayment } from '../../payments';
import { fakeServices } from '../../shell/fake-services';
import { RequestError } from '../../shell/requests/request-error';
import type { PatientThreadViewModel } from '../conversation/patient-thread-view-model';
import type { PreparedMessage } from '../model/prepared-message';
import type { ThreadMessage } from '../model/thread-message';
import type { ThreadRecord } from '../model/thread-record';
import { checkPaymentUpdates, preparePaymentMessage } from './payment-card';
import { ThreadPayments } from './thread-payments';
import { overduePayment, responseHoursOf, ThreadPrepayment } from './thread-prepayment';

/**
 * The string has no time zone, so it is read as local time, like the deadlines below. A deadline
 * of 09:00 is therefore one hour past on a machine in any zone.
 */
const NOW = new Date('2026-03-05T10:00:00');

beforeEach(() => {
  completeConfiguration();
  // Fills the shared object in place, because the code under test imports the same object. The
  // expected English sentences depend on it.
  Object.assign(texts, homeTable('en'), { _language: 'en' });
  scheduledDatesHelper.initializeDateFormats();
  // Only Date is replaced. The clock stands still at NOW, while real timers and promises go on, so
  // the asynchronous tests needn't advance anything.
  vi.useFakeTimers({ now: NOW, toFake: ['Date'] });
  // Vitest runs a function returned from beforeEach as cleanup after the test.
  return () => void vi.useRealTimers();
});

const priceService = { formatPrice: (value: number | string, currency: string) => `${value} ${currency}` };
/**
 * Type 1 with status 1 is a doctor's request that is still pending. The price 45.5 is shown in two
 * parts, 45 and '.50'.
 */
const request: PaymentMessage = { id: 'p1', type: 1, status: 1, price: 45.5, currency: 'GBP' };

/**
 * Builds a bare card, lets preparePaymentMessage change it in place and returns it. With the
 * defaults, the share has no payments and the doctor has neither voucher nor subscription.
 */
function cardOf(message: Partial<ThreadMessage>, share: Partial<Share> = {}, doctor: Partial<DoctorRecord> = {}) {
  const card = { text: '', originalMessage: message } as PreparedMessage;
  const thread = { originalShare: share, otherParticipant: doctor } as ThreadRecord;
  preparePaymentMessage(card, thread, fakeServices({ priceService }));
  return card;
}

const active = { subscriptionDef: { hasActiveSubscription: true } };

// Each row gives the payment in the share, the doctor, and the fields that the card must have at
// least. With both voucher and subscription, addState first selects 'vemoravoucher', then
// addSubscription replaces it with 'subscription_credit', so the order of these two calls is
// tested too.
test.each<[string, Partial<SharePayment> | undefined, Partial<DoctorRecord>, Partial<PreparedMessage>]>([
  ['waits', { status: 1 }, {}, { isRequest: true, askRejectFeedback: true, statusMsg: 'Pending' }],
  ['is paid', { status: 2, provider: 'stripe' }, active, { isAccepted: true, statusMsg: 'Paid' }],
  ['was declined', { status: 3 }, {}, { isRejected: true, statusMsg: 'Declined' }],
  [
    'can be paid by voucher and subscription',
    { status: 1 },
    { ...active, patientVoucherAccepted: true },
    {
      voucherEnabled: true,
      subscrCreditAvailable: true,
      requestPriceHidden: true,
      selectedPaymentProvider: 'subscription_credit',
    },
  ],
  [
    'was paid by voucher',
    { status: 2, provider: 'vemoravoucher' },
    {},
    { voucherPaid: true, requestPriceHidden: true },
  ],
  ['was paid by subscription', { status: 2, provider: 'subscription_credit' }, active, { subscrCreditPaid: true }],
  ['the share does not know', undefined, active, { isPaymentRequest: true, subscrCreditAvailable: true }],
])('a request that %s', (_state, payment, doctor, expected) => {
  // The message stays pending in each row, and only the share's payment differs, which shows that
  // the status comes from the share. A row with undefined leaves the share without payments, so
  // addState is skipped.
  const payments = payment && [{ id: 'p1', status: 1 as const, ...payment }];
  const card = cardOf({ paymentMessage: request }, { payments }, doctor);
  expect(card).toMatchObject({ ...expected, paymentRequest: { basePrice: 45, reminder: '.50', currencySign: '£' } });
  // A subscription isn't offered for a request that is already settled.
  if (payment && payment.status !== 1) expect(card.subscrCreditAvailable).toBeUndefined();
});

// The row's status belongs to the message and its type to the payment in the share. Status 1 is
// the request itself and keeps its card. Status 2 with type 1 is the answer to a request and loses
// it. Status 2 without a type answers nothing, so it keeps the card.
test.each([
  ['the doctor’s request', 1, 1, true],
  ['the patient’s answer to it', 1, 2, false],
  ['one that the patient chose without a request', undefined, 2, true],
] as const)('a paid service has one card: %s', (_what, type, status, isPaidService) => {
  const payments = [{ id: 'p1', type, status: 2 as const }];
  const card = cardOf({ paymentMessage: { ...request, status, isPaidService: true } }, { payments });
  expect(card.isPaidService).toBe(isPaidService);
});

const prepaid = { provider: 'stripe', originalAmount: 20, originalCurrency: 'EUR' } as const;

// Each row after the first adds or changes one field: the deposit flag picks another header, the
// voucher drops the amount, and an end date adds a second line.
test.each<[Partial<ThreadMessage>, string]>([
  [{ doctorPrepayment: prepaid }, "You've paid 20 EUR for a consultation"],
  [{ doctorPrepayment: { ...prepaid, isDepositPrepayment: true } }, "You've paid 20 EUR deposit for a consultation"],
  [
    { doctorPrepayment: { ...prepaid, provider: 'vemoravoucher' } },
    "You've paid for a consultation with a Vemora voucher",
  ],
  [
    { doctorPrepayment: { ...prepaid, paymentEndDate: '2026-03-06T09:30:00' } },
    "You've paid 20 EUR for a consultation\nExpect a response by 09:30, 6 Mar Fri",
  ],
])('a system message tells what was paid: %j', (fields, text) => {
  // The share is empty, because the text of a prepaid message comes from its own doctorPrepayment
  // and the payments aren't looked up.
  const card = cardOf({ systemMessageType: 'doctorConsultationPrepaid', ...fields });
  expect(card.text).toBe(text);
  expect(card.isSystemMessageCard).toBe(true);
});

test('a card is drawn again when its payment has another state', () => {
  const shown = [request, { ...request, id: 'p2' }].map(
    (paymentMessage) => ({ originalMessage: { paymentMessage } }) as PreparedMessage,
  );
  // Both cards show status 1. The news moves p2 from 1 to 2 and doesn't mention p1, and the
  // message without a payment is ignored, so only the second card is returned.
  const news = [{ paymentMessage: { id: 'p2', status: 2 } }, { message: 'Hello' }] as ThreadMessage[];
  expect(checkPaymentUpdates(shown, news)).toEqual([shown[1]]);
});

// A negative number counts without its sign. Text that isn't a number, or no value, gives 16.
test.each([
  ['24', 24],
  ['-8', 8],
  ['soon', 16],
  [undefined, 16],
])('%s response hours are %i', (given, hours) => {
  expect(responseHoursOf(given)).toBe(hours);
});

/**
 * The deadline passed an hour before NOW. The paymentId is the text '7' here but the number 7 in
 * the share below, and the consultation must count as overdue all the same.
 */
const late: SharePayment = { id: 'p1', paymentId: '7', status: 2, paymentEndDate: '2026-03-05T09:00:00' };
const overdue: Share = {
  doctorPrepayment: { ...prepaid, paymentId: 7 as never, paymentEndDate: late.paymentEndDate, responseHours: 16 },
  payments: [late],
} as unknown as Share;

// Each row replaces one top-level field of the overdue share. In the row with a longer time, the
// payment ends at 11:00 while doctorPrepayment still says 09:00, so the later date in the payment
// must count.
test.each<[string, Partial<Share>, boolean]>([
  ['no answer in time', {}, true],
  ['an answer', { dateAnswered: '2026-03-05T08:00:00' }, false],
  ['a longer time', { payments: [{ ...late, paymentEndDate: '2026-03-05T11:00:00' }] }, false],
  ['a payment taken back', { payments: [{ ...late, patientCancelled: true }] }, false],
])('with %s the patient may take the payment back: %s', (_case, share, expected) => {
  expect(Boolean(overduePayment({ originalShare: { ...overdue, ...share } }))).toBe(expected);
});

/** Creates a conversation with the payment parts. The patient confirms every question. */
function conversation(share: Share, doctor: Partial<DoctorRecord> = {}) {
  const sent: Partial<ThreadMessage & { messageText: string }>[] = [];
  const otherParticipant = { ...doctor, originalShare: share };
  const thread = {
    thread: { originalShare: share, otherParticipant, shareId: 's1' },
    threadMessages: [],
    // push returns the new length, which is at least 1, so the expression yields the message
    // itself. The code that declines a payment spreads this result.
    getMessageController: () => ({ sendMessage: async (data: object) => sent.push(data) && data }),
    _beforeNewMessagesReceived: vi.fn(),
    rejectPaymentFeedback: { showAfterReject: vi.fn() },
  };
  const navigateToPaymentScreen = vi.fn(async () => {});
  // The request is still owed unless a test overrides one call.
  const isOwed = vi.fn(async () => true);
  // By default a refresh brings back the same record, as if nothing had happened on another
  // device.
  const refreshThread = vi.fn(async () => thread.thread);
  const showMessage = vi.fn(async () => {});
  const services = fakeServices({
    dialogs: { showConfirmWithOptions: async () => true, showMessage },
    messageController: { messageService: { refreshThread } as never, refreshThreadView: async () => {} },
    owedPayments: { isOwed },
    paymentService: { navigateToPaymentScreen },
    reports: { trackEvent() {} },
  });
  // Both parts get the same thread and services, so their messages end up in the same list.
  const viewModel = thread as unknown as PatientThreadViewModel;
  const payments = new ThreadPayments(viewModel, services);
  return {
    isOwed,
    navigateToPaymentScreen,
    payments,
    prepayment: new ThreadPrepayment(viewModel, services),
    refreshThread,
    sent,
    showMessage,
    thread,
  };
}

test('in a group whoever asks for money is paid, and not the doctor whom its record names', () => {
  const { navigateToPaymentScreen, payments, thread } = conversation({} as Share, {
    displayName: 'Dr. Rossi',
    profilePic: 'r',
  });
  // Any falsy isPrivateChat makes the payee come from the card, and this test states it
  // explicitly.
  Object.assign(thread.thread, { isPrivateChat: false });
  const sender = { otherName: 'Dr. Weber', otherInitials: 'AW', otherAvatarId: 'w' };
  // acceptPayment returns no promise, but it opens the payment screen synchronously, so the mock
  // can be read right afterwards.
  payments.members.acceptPayment({
    data: { ...sender, originalMessage: { paymentMessage: request } } as PreparedMessage,
  });
  const payee = { displayName: 'Dr. Weber', initials: 'AW', profilePic: 'w' };
  const [paid] = navigateToPaymentScreen.mock.lastCall as unknown as [object];
  expect(paid).toMatchObject({ otherParticipant: payee });
  // The payee is written to a copy of the record. Without the copy, paying Dr. Weber would rename
  // the doctor in the open conversation.
  expect(thread.thread.otherParticipant.displayName).toBe('Dr. Rossi');
});

test('a longer wait and a consultation taken back go out as messages, once for two presses', async () => {
  const { prepayment, sent } = conversation(overdue);
  const { onCancelPrepayment, onExtendPrepayment } = prepayment.members;
  // Both presses start before either has finished, and only one message may result.
  await Promise.all([onExtendPrepayment(), onExtendPrepayment()]);
  await onCancelPrepayment();
  // The new deadline counts from now and not from the old deadline: 10:00 plus 16 hours is 02:00
  // on the next day, whereas 09:00 would have given 01:00. The message carries the same moment in
  // UTC.
  expect(sent).toEqual([
    expect.objectContaining({
      messageText: 'Expect a response by 02:00, 6 Mar Fri',
      systemMessageType: 'prepaymentExtended',
      paymentMessage: { id: 'p1', paymentEndDate: new Date('2026-03-06T02:00:00').toISOString() },
    }),
    expect.objectContaining({
      messageText: `The consultation has been cancelled.\n${texts.cardNotUsed}`,
      paymentMessage: { id: 'p1', patientCancelled: true },
    }),
  ]);
});

test('nobody whose subscription paid reads of a card when the consultation is taken back', async () => {
  // Only the payment's provider changes, while doctorPrepayment still names 'stripe'. The notice
  // must therefore go by the payment.
  const { prepayment, sent } = conversation({ ...overdue, payments: [{ ...late, provider: 'subscription_credit' }] });
  await prepayment.members.onCancelPrepayment();
  expect(sent[0]!.messageText).toBe(`The consultation has been cancelled.\n${texts.creditNotUsed}`);
});

test('a consultation that the doctor has answered meanwhile isn’t taken back, nor one of which nobody knows', async () => {
  const { prepayment, refreshThread, sent, showMessage, thread } = conversation(overdue);
  const originalShare = { ...overdue, dateAnswered: '2026-03-05T09:30:00' };
  // Only the share inside the doctor's record has the answer. The share of the conversation itself
  // stays overdue, so the refreshed doctor's record must be the one that counts.
  refreshThread.mockResolvedValueOnce({ ...thread.thread, otherParticipant: { originalShare } });
  await prepayment.members.onCancelPrepayment();
  const offline = new RequestError('offline', 0);
  refreshThread.mockRejectedValueOnce(offline);
  await prepayment.members.onCancelPrepayment();
  // Nothing was sent in either case. The first attempt shows that the consultation is no longer
  // overdue, and the second passes on the error of the failed refresh.
  expect([sent, showMessage.mock.calls]).toEqual([[], [[texts.noLongerOverdue], [offline]]]);
});

test('"Accept" pays what the card shows, by voucher if the doctor takes it; "Decline" asks why', async () => {
  const { isOwed, navigateToPaymentScreen, payments, sent, thread } = conversation(
    { payments: [{ id: 'p1', type: 1, status: 1 }] } as Share,
    { doctorPaymentProvider: 'vemoravoucher' },
  );
  // The share holds a payment of type 1 with status 1, which is enough to keep the patient from
  // writing.
  expect(payments.blocksWriting()).toBe(true);
  const data = {
    originalMessage: { paymentMessage: { ...request, serviceDesc: 'In writing', paidServiceName: 'Second opinion' } },
  } as PreparedMessage;
  payments.members.acceptPayment({ data });
  // The service's name and description reach the payment as name and customDesc. The provider is
  // the doctor's doctorPaymentProvider, since this card has no selection of its own.
  expect(navigateToPaymentScreen).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({ shareId: 's1' }),
    expect.objectContaining({
      price: 45.5,
      currency: 'GBP',
      purpose: 'doctorConsultationPayment',
      name: 'Second opinion',
      customDesc: 'In writing',
    }),
    'vemoravoucher',
  );
  await payments.members.rejectPayment({ data });
  // The answer keeps the request's id, so that it can be matched to the request, and changes both
  // type and status to 3.
  expect(sent[0]!.paymentMessage).toMatchObject({ id: 'p1', type: 3, status: 3 });
  expect(thread.rejectPaymentFeedback.showAfterReject).toHaveBeenCalledWith(data);
  // Declining has no effect if the request was already paid on another device.
  isOwed.mockResolvedValueOnce(false);
  await payments.members.rejectPayment({ data });
  // The count is still one from the first refusal.
  expect(sent).toHaveLength(1);
});
