import type { PaymentOrder } from '../../src/payments';
import { text } from '../demo/texts';
import { type Connection, connectionsOf } from '../doctors/connections';
import type { Patient } from '../world';
import { isSubscribed } from './subscriptions';

const PENDING = 1;
const REJECTED = 3;

export const NOTHING_OWED = text(
  'This has been paid or declined already.',
  'Das ist bereits bezahlt oder abgelehnt.',
  'Това вече е платено или отказано.',
);

/** Returns whether the last consultation that was paid in advance is still running. */
function isConsultationPaid({ payments }: Connection, { customData }: Patient): boolean {
  const last = payments?.findLast(({ settleDate, status }) => settleDate && status !== REJECTED);
  const duration = Number(customData.consultationEndTime) || Number.POSITIVE_INFINITY;
  return Boolean(last && !last.patientCancelled && Date.parse(last.settleDate!) + duration > Date.now());
}

const detailsOf = ({ otherOrderData, paymentOtherOrderData }: PaymentOrder) =>
  otherOrderData ?? paymentOtherOrderData ?? {};

/** Returns whether an order is for something that was already paid or declined. */
export function isSettled(patient: Patient, order: PaymentOrder): boolean {
  const { paidSubscriptionPlan, payForApt, subscriptionPriceId } = detailsOf(order);
  const isNamed = Boolean(order.id || paidSubscriptionPlan || payForApt || subscriptionPriceId);
  // An order of a clinic's script doesn't always say what it is for. It then counts as unpaid, because the patient may
  // buy the same service several times, and nothing shows whether this purchase was already paid.
  return isNamed && !isOwed(patient, order);
}

/** Returns whether an order still has to be paid. The patient may have paid for the same thing in another window or on
 *  another device. */
export function isOwed(patient: Patient, order: PaymentOrder): boolean {
  const { id, paymentPurpose, purpose = paymentPurpose } = order;
  const { paidSubscriptionPlan, payForApt, subscriptionPriceId } = detailsOf(order);
  if (subscriptionPriceId) return !isSubscribed(patient, subscriptionPriceId);
  const share = connectionsOf(patient).find(({ _id }) => _id === order.shareId);
  if (!share) return true;
  const { currentSubscription, isVemoraRequest, ordavioAppointments = [], payments, waitPaymentCase } = share;
  if (payForApt)
    return ordavioAppointments.some(({ od_id, videoPendingPay }) => od_id === payForApt && videoPendingPay);
  if (paidSubscriptionPlan)
    return !currentSubscription?.remainingCount || Date.parse(currentSubscription.expiryDate) < Date.now();
  if (purpose === 'doctorFullPrepayment' || purpose === 'doctorDepositPayment')
    return !isConsultationPaid(share, patient);
  if (id) return waitPaymentCase || (payments ?? []).some((payment) => payment.status === PENDING && payment.id === id);
  // Nothing more is owed for a case (`isVemoraRequest`) after its payment, which sets `waitPaymentCase` to false.
  return purpose !== 'doctorConsultationPayment' || !isVemoraRequest || Boolean(waitPaymentCase);
}
