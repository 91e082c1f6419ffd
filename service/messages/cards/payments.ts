/*
 * Writes the cards that ask for money or report money received, and keeps `share.payments` in step
 * with them. A request goes through `ask`, which adds a pending entry; a prepayment goes through
 * `prepaid`, which adds a paid entry and is stored in `share.doctorPrepayment`. A deposit stored
 * there can lower the price of a later request.
 */
import type { Share } from '../../../src/doctors';
import type { DoctorPrepayment, PaymentMessage, Price } from '../../../src/payments';
import { text } from '../../demo/texts';
import { newId } from '../../world';
import { type Card, daysAfter, priceOf, type Scene } from './card';

const PENDING = 1;
const PAID = 2;
const REJECTED = 3;
const REQUEST = 1;

/** Returns the patient's deposit, unless the patient has cancelled it or a later payment request has used it up. */
function availableDeposit({ doctorPrepayment, ...share }: Share): Price | undefined {
  if (!doctorPrepayment?.isDepositPrepayment) return;
  const payments = share.payments ?? [];
  const { originalAmount: price, originalCurrency: currency, paymentId } = doctorPrepayment;
  const place = payments.findIndex((payment) => payment.paymentId === paymentId);
  // A later payment that is pending or paid uses the deposit up, while a rejected one leaves it
  // available. If the deposit's own entry isn't found, `place` is -1 and the slice covers the
  // whole list.
  const isFree = payments.slice(place + 1).every(({ status }) => status === REJECTED);
  return isFree && !payments[place]?.patientCancelled ? { price, currency } : undefined;
}

/** Adds a payment to `share`, the patient's connection to the doctor. Returns the fields of the message that asks for
 *  the payment. */
function ask({ share }: Scene, facts: Partial<PaymentMessage> = {}) {
  const { price: usual, sign } = priceOf(share);
  const { price: requestPrice = usual, currency = sign } = facts;
  // Must run before the new request joins `share.payments`, because that pending entry would
  // itself use the deposit up.
  const deposit = availableDeposit(share);
  // The deposit must be in the same currency and below the price, so that something remains to be
  // paid: after a deposit of 15, a request for 80 asks for 65, but one for 15 stays at 15.
  const isDeducted = deposit?.currency === currency && deposit.price < requestPrice;
  const price = isDeducted ? requestPrice - deposit.price : requestPrice;
  const id = newId();
  share.payments = [...(share.payments ?? []), { id, paymentId: newId(), type: REQUEST, status: PENDING }];
  const deduction = isDeducted && { availableDeposit: deposit, requestPrice };
  // `price` comes after `facts` so that the reduced price replaces the full one, which
  // `requestPrice` keeps for a deduction.
  return { paymentMessage: { id, type: REQUEST, status: PENDING, ...facts, price, currency, ...deduction } } as const;
}

export const payment: Card = {
  words: text('payment', 'Zahlung', 'плащане'),
  write: (scene) => ask(scene),
};

export const paidService: Card = {
  write: (scene) => {
    const paidServiceName = scene.say(text('Second opinion', 'Zweitmeinung', 'Второ мнение'));
    return ask(scene, { isPaidService: true, paidServiceName, price: 80 });
  },
};

function prepaid({ share }: Scene, facts: Partial<DoctorPrepayment>): DoctorPrepayment {
  const paymentId = newId();
  const { price, sign } = priceOf(share);
  const prepayment: DoctorPrepayment = {
    provider: 'stripe',
    originalAmount: price,
    originalCurrency: sign,
    paymentId,
    ...facts,
  };
  share.doctorPrepayment = prepayment;
  const { provider, date: settleDate, paymentEndDate } = prepayment;
  // The entry shares its `paymentId` with the prepayment, because `availableDeposit` looks it up
  // by that id.
  share.payments = [
    ...(share.payments ?? []),
    { id: newId(), paymentId, status: PAID, provider, settleDate, paymentEndDate },
  ];
  return prepayment;
}

export const consultationPaid: Card = {
  write: (scene) => ({
    systemMessageType: 'doctorConsultationPrepaid',
    doctorPrepayment: prepaid(scene, { date: scene.date, paymentEndDate: daysAfter(scene, 1), responseHours: 24 }),
  }),
};

export const depositPaid: Card = {
  write: (scene) => ({
    systemMessageType: 'doctorDepositPaid',
    doctorPrepayment: prepaid(scene, { date: scene.date, originalAmount: 15, isDepositPrepayment: true }),
  }),
};

/** Card about a payment that was made outside the application, for example at the practice. */
export const cardPaid: Card = {
  write({ share }) {
    const { price, sign: currency } = priceOf(share);
    return { customMessageData: { messageTemplateId: 'card-paid', price, currency } };
  },
};
