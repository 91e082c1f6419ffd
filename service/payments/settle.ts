import type { PaymentOrder, PaymentProviderId, SubscriptionPlan } from '../../src/payments';
import { connectionsOf } from '../doctors/connections';
import { settleCase } from '../messages/cases';
import { Conversation, type StoredMessage } from '../messages/conversation';
import { letDoctorAnswer } from '../messages/doctor';
import { pay } from '../messages/payments';
import type { Patient } from '../world';
import { payAppointment, subscribeToDoctor } from './doctor-services';

/** Marks what a doctor or a case has waited for as paid, or adds what the patient pays beforehand. */
export function settle(patient: Patient, order: PaymentOrder, provider: PaymentProviderId): void {
  const share = connectionsOf(patient).find(({ _id }) => _id === order.shareId);
  if (!share) return;
  const conversation = Conversation.find(patient, share._id);
  if (share.waitPaymentCase) {
    settleCase(conversation, provider);
    return;
  }
  const message = take(conversation, order, provider);
  // The payment may have been made in another window. Whoever has paid needs no notice of it.
  const news = { shareId: share._id, messageId: message._id, disableInAppPopup: true };
  patient.push({ type: 'information_message', ...news });
  if (message.isOutgoing) letDoctorAnswer(conversation, message);
}

function take(conversation: Conversation, order: PaymentOrder, provider: PaymentProviderId): StoredMessage {
  // With a provider chosen in advance the order is the description itself.
  const { paidSubscriptionPlan, payForApt } = order.otherOrderData ?? order.paymentOtherOrderData ?? {};
  if (payForApt) return payAppointment(conversation, payForApt, order, provider);
  if (paidSubscriptionPlan) return subscribeToDoctor(conversation, paidSubscriptionPlan as SubscriptionPlan);
  return pay(conversation, order, provider);
}
