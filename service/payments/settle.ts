import type { PaymentOrder, PaymentProviderId, SubscriptionPlan } from '../../src/payments';
import { connectionsOf } from '../doctors/connections';
import { settleCase } from '../messages/cases';
import { Conversation, type StoredMessage } from '../messages/conversation';
import { letDoctorAnswer } from '../messages/doctor';
import { pay } from '../messages/payments';
import type { Patient } from '../world';
import { payAppointment, subscribeToDoctor } from './doctor-services';

/** Completes a payment for a case, an appointment, a subscription or a consultation. */
export function settle(patient: Patient, order: PaymentOrder, provider: PaymentProviderId): void {
  const share = connectionsOf(patient).find(({ _id }) => _id === order.shareId);
  if (!share) return;
  const conversation = Conversation.find(patient, share._id);
  if (share.waitPaymentCase) {
    settleCase(conversation, provider);
    return;
  }
  const message = take(conversation, order, provider);
  // Updates other open windows of the patient, without a notification, because the patient knows of their own payment.
  const news = { shareId: share._id, messageId: message._id, disableInAppPopup: true };
  patient.push({ type: 'information_message', ...news });
  if (message.isOutgoing) letDoctorAnswer(conversation, message);
}

function take(conversation: Conversation, order: PaymentOrder, provider: PaymentProviderId): StoredMessage {
  const { paidSubscriptionPlan, payForApt } = order.otherOrderData ?? order.paymentOtherOrderData ?? {};
  if (payForApt) return payAppointment(conversation, payForApt, order, provider);
  if (paidSubscriptionPlan) return subscribeToDoctor(conversation, paidSubscriptionPlan as SubscriptionPlan);
  return pay(conversation, order, provider);
}
