import type { DoctorRecord } from '../../doctors';
import type { PaymentOrder, PaymentPurpose } from '../model/payment-order';
import { PaymentStatus } from '../model/share-payments';

/** Fields that identify a payment. `isWaitingCase`: the payment is for a case that was already
 *  sent, and that waits for this payment. */
export type Due = Pick<
  PaymentOrder,
  'id' | 'otherOrderData' | 'paymentOtherOrderData' | 'paymentPurpose' | 'purpose' | 'shareId'
> & { isWaitingCase?: boolean };

type Test = (doctor: DoctorRecord) => boolean;

const isPrepaymentOwed: Test = ({ isPendingPrepayment }) => Boolean(isPendingPrepayment);
const isPlanOwed: Test = ({ subscriptionDef }) => !subscriptionDef?.hasActiveSubscription;

const byPurpose: Partial<Record<PaymentPurpose, Test>> = {
  doctorFullPrepayment: isPrepaymentOwed,
  doctorDepositPayment: isPrepaymentOwed,
  doctorSubscriptionPayment: isPlanOwed,
  doctorSubscriptionRequest: isPlanOwed,
};

/** Returns a function that checks whether a payment is owed, or undefined if the doctor's record doesn't show that. */
export function owedTest(due: Due): Test | undefined {
  const { id, isWaitingCase, otherOrderData, paymentOtherOrderData, purpose } = due;
  const { payForApt } = otherOrderData ?? paymentOtherOrderData ?? {};
  if (isWaitingCase) return ({ originalShare }) => Boolean(originalShare.waitPaymentCase);
  if (payForApt)
    return ({ originalShare }) => {
      // An appointment that was moved appears several times in `ordavioAppointments`. Only the last record is up to
      // date.
      const appointment = originalShare.ordavioAppointments?.findLast(
        ({ od_id }) => String(od_id) === String(payForApt),
      );
      return !appointment || Boolean(appointment.videoPendingPay && !appointment.aptCanceled);
    };
  if (id)
    return ({ originalShare }) => {
      const request = originalShare.payments?.find((payment) => String(payment.id) === String(id));
      return !request || request.status === PaymentStatus.Pending;
    };
  return byPurpose[due.paymentPurpose ?? purpose!];
}
