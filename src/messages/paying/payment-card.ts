/*
 * Turns the payment data of a message into the fields that its card shows. preparePaymentMessage
 * sorts a message into a notice, a text about a prepayment, or a payment, and joins a payment with
 * its record in the share. addState then writes the current status, and addSubscription comes last
 * because it reads that status and may replace the selected provider. The functions keep no state
 * and change the card they are given. checkPaymentUpdates picks the shown cards that new messages
 * affect.
 */
import { format, formatDate, parseDate, scheduledDatesHelper, texts } from '../../localization';
import { type DoctorPrepayment, PaymentStatus, priceParts, type SharePayment } from '../../payments';
import type { Services } from '../../shell/services';
import type { PreparedMessage } from '../model/prepared-message';
import type { ThreadMessage } from '../model/thread-message';
import type { ThreadRecord } from '../model/thread-record';

type Needs = Pick<Services, 'priceService'>;
type PaymentThread = Pick<ThreadRecord, 'originalShare' | 'otherParticipant'>;

const REQUEST = 1;
const PREPAID = ['doctorConsultationPrepaid', 'doctorDepositPaid'];
const CHANGED = ['prepaymentCancelled', 'prepaymentExtended'];

export const isPrepaymentMessage = ({ originalMessage }: Pick<PreparedMessage, 'originalMessage'>): boolean =>
  PREPAID.includes(originalMessage.systemMessageType ?? '');

/** Returns whether the doctor still waits for a payment that was requested in the conversation. */
export const checkPendingPayment = ({ originalShare }: Pick<ThreadRecord, 'originalShare'>): boolean =>
  (originalShare.payments ?? []).some(({ status, type }) => type === REQUEST && status === PaymentStatus.Pending);

/** Adds a payment and its current status to a card. The status comes from `thread`, because the message only contains
 *  the status at the time when it was sent. */
export function preparePaymentMessage(card: PreparedMessage, thread: PaymentThread, services: Needs): void {
  const { paymentMessage, doctorPrepayment, systemMessageType = '' } = card.originalMessage;
  // Messages about a changed payment contain the payment, but are shown as notices and not as payment requests.
  if (CHANGED.includes(systemMessageType)) {
    card.isSystemMessageCard = true;
    return;
  }
  if (isPrepaymentMessage(card)) {
    card.text = prepaidText(doctorPrepayment, services);
    card.isSystemMessageCard = true;
    return;
  }
  if (!paymentMessage) return;
  // Ids are compared as text, so 7 and '7' match. If the share doesn't have the payment, the card
  // gets no status but is still filled from the message.
  const payment = thread.originalShare.payments?.find(({ id }) => String(id) === String(paymentMessage.id));
  if (payment) addState(card, payment, thread);
  // This goes by the message and not by the share, so a request remains a request card after
  // payment: with status 1 in the message and 2 in the share, isPaymentRequest and isAccepted are
  // both true.
  const isPaymentRequest = paymentMessage.status === PaymentStatus.Pending;
  // Shows the reply to a payment request only as a text, because the request's card already shows the payment.
  const isAnswer = !isPaymentRequest && payment?.type === REQUEST;
  Object.assign(card, {
    isPaymentRequest,
    isPaidService: !isAnswer && paymentMessage.isPaidService,
    paymentRequest: { ...paymentMessage, ...priceParts(paymentMessage) },
    serviceDesc: paymentMessage.serviceDesc || paymentMessage.paidServiceName,
  });
  if (paymentMessage.status === PaymentStatus.Paid) card.text = texts.paymentSentLabel;
  if (paymentMessage.status === PaymentStatus.Rejected) card.text = texts.paymentRejectedLabel;
  // Needs the isRequest that addState has set.
  if (isPaymentRequest) addSubscription(card, payment, thread);
}

function addState(
  card: PreparedMessage,
  { provider, status }: SharePayment,
  { otherParticipant }: PaymentThread,
): void {
  // True only while the payment is open, unlike isPaymentRequest, which stays true once the
  // request is settled.
  const isRequest = status === PaymentStatus.Pending;
  const voucherEnabled = isRequest && Boolean(otherParticipant.patientVoucherAccepted);
  const voucherPaid = !isRequest && provider === 'vemoravoucher';
  // While a voucher can be used or has been used, the price is hidden. If no voucher is possible,
  // the last spread adds nothing, and an existing selectedPaymentProvider is kept.
  Object.assign(card, {
    statusMsg: { 1: texts.pending, 2: texts.paid, 3: texts.rejected }[status],
    isRequest,
    isAccepted: status === PaymentStatus.Paid,
    isRejected: status === PaymentStatus.Rejected,
    askRejectFeedback: isRequest && !card.originalMessage.rejectFeedback,
    voucherEnabled,
    voucherPaid,
    requestPriceHidden: voucherEnabled || voucherPaid,
    ...(voucherEnabled && { selectedPaymentProvider: 'vemoravoucher' }),
  });
}

function addSubscription(
  card: PreparedMessage,
  payment: SharePayment | undefined,
  { otherParticipant }: PaymentThread,
): void {
  // A payment by subscription is marked even if the subscription is no longer active. Otherwise
  // credit is offered only for an open request, and a payment that the share doesn't know counts
  // as open. A request paid through 'stripe' gets neither.
  if (payment?.provider === 'subscription_credit')
    Object.assign(card, { subscrCreditPaid: true, requestPriceHidden: true });
  else if (otherParticipant.subscriptionDef?.hasActiveSubscription && (!payment || card.isRequest))
    Object.assign(card, {
      subscrCreditAvailable: true,
      requestPriceHidden: true,
      selectedPaymentProvider: 'subscription_credit',
    });
}

function prepaidText(prepayment: Partial<DoctorPrepayment> = {}, { priceService }: Needs): string {
  // The defaults also cover a message without doctorPrepayment, whose text then names an amount of
  // 0 in EUR.
  const { isDepositPrepayment, originalAmount = 0, originalCurrency = 'EUR', paymentEndDate, provider } = prepayment;
  const end = parseDate(paymentEndDate);
  const paid = () =>
    format(
      isDepositPrepayment ? texts.prepaidDepositHeader : texts.prepaidConsultationHeader,
      priceService.formatPrice(originalAmount, originalCurrency),
    );
  const text =
    provider === 'vemoravoucher'
      ? texts.voucherPrepaidConsultationHeader
      : provider === 'subscription_credit'
        ? texts.subscrCreditPrepaidConsultationLabel
        : paid();
  return end ? `${text}\n${expectedBy(end)}` : text;
}

export const expectedBy = (end: Date): string =>
  format(texts.expectResponseUntil, formatDate(end, scheduledDatesHelper.FORMAT12));

/** Returns the cards of payment requests whose status changes with the new messages. */
export function checkPaymentUpdates(cards: PreparedMessage[], messages: ThreadMessage[]): PreparedMessage[] {
  // Messages without a payment become empty arrays, which flatMap drops.
  const news = messages.flatMap(({ paymentMessage }) => paymentMessage ?? []);
  if (!news.length) return [];
  // The comparison uses the status in the card's own message, so news that repeats this status
  // doesn't cause a redraw.
  return cards.filter(({ originalMessage: { paymentMessage: shown } }) =>
    Boolean(
      shown?.type === REQUEST &&
        news.some(({ id, status }) => String(id) === String(shown.id) && status !== shown.status),
    ),
  );
}
