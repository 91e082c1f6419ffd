import type { DoctorRecord } from '../../doctors';
import type { PaymentOrder, PaymentPurpose } from '../model/payment-order';
import { PaymentStatus } from '../model/share-payments';

/** What somebody is about to pay: an order, or a case that waits for its payment. */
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

/** How the newest record of a doctor tells whether something still has to be paid. Nothing for what no record tells. */
export function owedTest(due: Due): Test | undefined {
  const { id, isWaitingCase, otherOrderData, paymentOtherOrderData, purpose } = due;
  const { payForApt } = otherOrderData ?? paymentOtherOrderData ?? {};
  if (isWaitingCase) return ({ originalShare }) => Boolean(originalShare.waitPaymentCase);
  if (payForApt)
    return ({ originalShare }) => {
      // One that was moved comes again.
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
