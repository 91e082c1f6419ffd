import type { PaymentOrder, SubscriptionPlan } from '../../src/payments';
import { text } from '../demo/texts';
import type { Conversation, StoredMessage } from '../messages/conversation';

/** The patient takes a doctor's plan. */
export function subscribeToDoctor(conversation: Conversation, plan: SubscriptionPlan): StoredMessage {
  const { consultations, months, price } = plan;
  const now = new Date();
  const expiryDate = new Date(now);
  expiryDate.setMonth(now.getMonth() + months);
  conversation.changeShare({
    currentSubscription: {
      planConsultations: consultations,
      planMonths: months,
      remainingCount: consultations,
      date: now.toISOString(),
      expiryDate: expiryDate.toISOString(),
      subscriptionPrice: price,
      planConsultationSetting: {},
    },
  });
  return conversation.addTheirs({
    uiMessageType: 'subscription-msg',
    message: conversation.say(
      text(
        `Your subscription has begun: ${consultations} consultations within ${months} months.`,
        `Ihr Abonnement hat begonnen: ${consultations} Konsultationen in ${months} Monaten.`,
        `Абонаментът Ви започна: ${consultations} консултации за ${months} месеца.`,
      ),
    ),
  });
}

/** A video appointment that was waiting for its money takes place. */
export function payAppointment(
  conversation: Conversation,
  id: string,
  { currency, price }: PaymentOrder,
): StoredMessage {
  const { ordavioAppointments = [] } = conversation.share;
  conversation.changeShare({
    ordavioAppointments: ordavioAppointments.map((appointment) =>
      appointment.od_id === id ? { ...appointment, videoPendingPay: false, videoPaid: true } : appointment,
    ),
  });
  return conversation.addTheirs({ customMessageData: { messageTemplateId: 'card-paid', price, currency } });
}
