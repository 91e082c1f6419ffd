import type { PaymentOrder, PaymentProviderId } from '../../src/payments';
import { connectionsOf } from '../doctors/connections';
import { settleCase } from '../messages/cases';
import { Conversation } from '../messages/conversation';
import { letDoctorAnswer } from '../messages/doctor';
import { pay } from '../messages/payments';
import type { Patient } from '../world';

/** Marks what a doctor or a case has waited for as paid, or adds what the patient pays beforehand. */
export function settle(patient: Patient, order: PaymentOrder, provider: PaymentProviderId): void {
  const share = connectionsOf(patient).find(({ _id }) => _id === order.shareId);
  if (!share) return;
  const conversation = Conversation.find(patient, share._id);
  if (share.waitPaymentCase) {
    settleCase(conversation, provider);
    return;
  }
  const message = pay(conversation, order, provider);
  // The payment may have been made in another window.
  conversation.announce(message);
  if (message.isOutgoing) letDoctorAnswer(conversation, message);
}
