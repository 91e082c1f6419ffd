import type { Appointment } from '../../src/messages';
import type { PaymentOrder, PaymentProviderId, SubscriptionPlan } from '../../src/payments';
import { type Text, text } from '../demo/texts';
import type { Conversation, StoredMessage } from '../messages/conversation';
import { giveBack } from '../messages/payments';
import { cardOf } from '../partner/appointment';
import { newId, type Patient } from '../world';

/** Starts the patient's subscription to a doctor. */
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

/** Voucher or subscription that has paid for an appointment. */
interface Credit {
  provider: PaymentProviderId;
  /** Name of the appointment before the credit paid for it. The payment adds a text from `paidBy` to the name. When the
   *  patient gets the credit back, `refund` uses the old name again. */
  name?: string;
}

const credits = new WeakMap<Patient, Map<string, Credit>>();

const paidBy: Partial<Record<PaymentProviderId, Text>> = {
  vemoravoucher: text('paid with Vemora voucher', 'mit Vemora-Gutschein bezahlt', 'платено с ваучер на Vemora'),
  subscription_credit: text('paid via subscription', 'über das Abonnement bezahlt', 'платено чрез абонамента'),
};
const given = text(
  'You have your consultation back',
  'Sie haben Ihre Konsultation zurück',
  'Консултацията Ви е възстановена',
);

/** Marks a video appointment as paid. Its new card shows how it was paid. */
export function payAppointment(
  conversation: Conversation,
  id: string,
  { currency: sign = 'EUR', price = 0 }: PaymentOrder,
  provider: PaymentProviderId,
): StoredMessage {
  const { patient, share } = conversation;
  const all = share.ordavioAppointments ?? [];
  const waiting = all.findLast(({ od_id }) => od_id === id)!;
  const { aptVideoDesc: name } = waiting;
  const means = paidBy[provider];
  if (means) credits.set(patient, new Map(credits.get(patient)).set(id, { provider, name }));
  const paid: Appointment = {
    ...waiting,
    aptId: newId(),
    videoPendingPay: false,
    videoPaid: true,
    aptVideoPrice: { price: means ? 0 : price, sign },
    aptVideoDesc: means ? joined(name, conversation.say(means)) : name,
  };
  conversation.changeShare({ ordavioAppointments: [...all.filter((one) => one !== waiting), paid] });
  return conversation.addTheirs(cardOf(paid));
}

const joined = (...parts: (string | undefined)[]) => parts.filter(Boolean).join(' · ');

/** Gives back the payment for a cancelled appointment. Returns the appointment's fields that change because of it. */
export function refund(
  conversation: Conversation,
  { aptVideoPrice, od_id, videoPaid }: Appointment,
): Partial<Appointment> {
  if (!videoPaid) return {};
  const credit = credits.get(conversation.patient)?.get(od_id);
  if (credit) {
    giveBack(conversation, credit.provider);
    return { videoPaid: false, aptVideoDesc: joined(credit.name, conversation.say(given)) };
  }
  const { price: amount = 0, sign: currency = 'EUR' } = aptVideoPrice ?? {};
  return { videoPaid: false, paymentRefund: { amount, currency } };
}
