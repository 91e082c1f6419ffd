import type { PaymentOrder, PaymentProviderId, SharePayment, Voucher } from '../../src/payments';
import { inLanguage } from '../demo/texts';
import { Refusal } from '../http/refusal';
import { isOwed, NOTHING_OWED } from '../payments/owed';
import { newId } from '../world';
import type { Conversation, MessageFields, StoredMessage } from './conversation';

const PENDING = 1;
const PAID = 2;
const REJECTED = 3;
const DECLINE = 3;
const HOUR = 3_600_000;

function changePayment(conversation: Conversation, id: string, change: Partial<SharePayment>): void {
  const payments = conversation.share.payments ?? [];
  conversation.changeShare({
    payments: payments.map((payment) => (payment.id === id ? { ...payment, ...change } : payment)),
  });
}

/** Gives back the consultation that was paid with a voucher or a subscription. */
export function giveBack(conversation: Conversation, provider?: PaymentProviderId): void {
  const { patient, share } = conversation;
  const voucher = patient.customData.patientVoucher as Voucher | undefined;
  const { currentSubscription } = share;
  if (provider === 'vemoravoucher' && typeof voucher?.remainingCount === 'number') voucher.remainingCount++;
  if (provider === 'subscription_credit' && currentSubscription)
    conversation.changeShare({
      currentSubscription: { ...currentSubscription, remainingCount: currentSubscription.remainingCount + 1 },
    });
}

function takeBack(conversation: Conversation, id: string): void {
  const payment = conversation.share.payments?.find((one) => one.id === id);
  if (!payment || payment.patientCancelled) return;
  giveBack(conversation, payment.provider);
  changePayment(conversation, id, { patientCancelled: true });
}

/** Throws if the patient declines a payment that was already made or declined. This happens if another device still
 *  shows the request for it. */
export function refuseLateAnswer({ patient, share }: Conversation, { paymentMessage }: MessageFields): void {
  if (paymentMessage?.type === DECLINE && !isOwed(patient, { id: paymentMessage.id, shareId: share._id }))
    throw new Refusal(400, inLanguage(NOTHING_OWED, patient.language));
}

/** Changes a payment as a message of the patient says: the patient declines to pay, gives the doctor more time to
 *  answer, or cancels a prepayment. */
export function followMessage(conversation: Conversation, { paymentMessage, systemMessageType }: MessageFields): void {
  if (!paymentMessage) return;
  const { id, type, paymentEndDate } = paymentMessage;
  if (type === DECLINE) changePayment(conversation, id, { status: REJECTED });
  if (systemMessageType === 'prepaymentExtended') changePayment(conversation, id, { paymentEndDate });
  if (systemMessageType === 'prepaymentCancelled') takeBack(conversation, id);
}

function payRequest(conversation: Conversation, asked: SharePayment, provider: PaymentProviderId): StoredMessage {
  changePayment(conversation, asked.id, { status: PAID, provider, settleDate: new Date().toISOString() });
  const { id } = asked;
  const request = conversation.messages.findLast(({ paymentMessage }) => paymentMessage?.id === id)?.paymentMessage;
  return conversation.addOwn({ paymentMessage: { ...request, id, status: PAID } });
}

/** Adds a payment that the patient makes in advance, before writing. */
function prepay(conversation: Conversation, order: PaymentOrder, provider: PaymentProviderId): StoredMessage {
  const { price = 0, currency = 'EUR', otherOrderData, paymentPurpose = order.purpose } = order;
  const { responseHours } = otherOrderData ?? {};
  const settleDate = new Date().toISOString();
  // The doctor has no deadline for a reply unless the order contains one.
  const paymentEndDate = responseHours ? new Date(Date.now() + responseHours * HOUR).toISOString() : undefined;
  const payment = { id: newId(), paymentId: newId(), status: PAID, provider, settleDate, paymentEndDate } as const;
  const isDepositPrepayment = paymentPurpose === 'doctorDepositPayment';
  const doctorPrepayment = {
    provider,
    originalAmount: price,
    originalCurrency: currency,
    date: settleDate,
    paymentId: payment.paymentId,
    paymentEndDate,
    responseHours,
    isDepositPrepayment,
  };
  conversation.changeShare({
    payments: [...(conversation.share.payments ?? []), payment],
    doctorPrepayment,
    dateAnswered: undefined,
  });
  return conversation.addTheirs({
    systemMessageType: isDepositPrepayment ? 'doctorDepositPaid' : 'doctorConsultationPrepaid',
    doctorPrepayment,
  });
}

/** Completes a payment and adds a message that says what it was for. */
export function pay(conversation: Conversation, order: PaymentOrder, provider: PaymentProviderId): StoredMessage {
  const asked = conversation.share.payments?.findLast(
    ({ id, status }) => status === PENDING && (!order.id || id === order.id),
  );
  return asked ? payRequest(conversation, asked, provider) : prepay(conversation, order, provider);
}
