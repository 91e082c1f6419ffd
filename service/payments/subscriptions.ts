import type { PaymentOrder } from '../../src/payments';
import type {
  CardPaymentMethod,
  CardSubscription,
  SubscriptionProduct,
} from '../../src/payments/model/card-subscription';
import { inLanguage, text } from '../demo/texts';
import { newId, type Patient } from '../world';

interface Subscribed {
  subscriptions: CardSubscription[];
  paymentMethod?: CardPaymentMethod;
}

const products = [
  {
    id: 'care',
    name: text('Vemora Care', 'Vemora Care', 'Vemora Care'),
    description: text(
      'Two consultations a month with any specialist',
      'Zwei Konsultationen im Monat, in jedem Fachgebiet',
      'Две консултации на месец с всеки специалист',
    ),
    prices: [
      { id: 'care-month', amount: 19, currency: 'eur', interval: 'month', intervalCount: 1 },
      { id: 'care-year', amount: 190, currency: 'eur', interval: 'year', intervalCount: 1 },
    ],
  },
  {
    id: 'family',
    name: text('Vemora Family', 'Vemora Familie', 'Vemora Семейство'),
    description: text('For all members of your family', 'Für die ganze Familie', 'За цялото семейство'),
    prices: [{ id: 'family-quarter', amount: 79.5, currency: 'eur', interval: 'month', intervalCount: 3 }],
  },
] as const;

const kept = new WeakMap<Patient, Subscribed>();

/** Returns the patient's subscriptions. At first, one is active and one has ended. */
export function subscribedOf(patient: Patient): Subscribed {
  const known = kept.get(patient);
  if (known) return known;
  const made: Subscribed = {
    subscriptions: [subscribe(patient, 'care-month')!, ended(subscribe(patient, 'family-quarter')!)],
    paymentMethod: { card_brand: 'Visa', last4: '4242', expires_on: '08/28' },
  };
  kept.set(patient, made);
  return made;
}

export const productsFor = ({ language }: Patient): SubscriptionProduct[] =>
  products.map(({ description, name, prices, ...product }) => ({
    ...product,
    name: inLanguage(name, language),
    description: inLanguage(description, language),
    prices: prices.map((price) => ({ ...price })),
  }));

/** Returns the price and currency for an order that names a subscription, or `undefined`. */
export function priceOfSubscription(patient: Patient, { otherOrderData }: PaymentOrder) {
  const prices = productsFor(patient).flatMap(({ prices }) => prices);
  const price = prices.find(({ id }) => id === otherOrderData?.subscriptionPriceId);
  return price && { price: price.amount, currency: price.currency };
}

function subscribe(patient: Patient, priceId: unknown): CardSubscription | undefined {
  for (const { description = '', name, prices } of productsFor(patient)) {
    const price = prices.find(({ id }) => id === priceId);
    if (!price) continue;
    const now = new Date();
    const next = new Date(now);
    if (price.interval === 'year') next.setFullYear(now.getFullYear() + 1);
    else next.setMonth(now.getMonth() + price.intervalCount);
    return {
      ...price,
      id: newId(),
      product_name: name,
      product_description: description,
      status: 'active',
      isActive: true,
      next_on_day: next.getDate(),
      next_on_month: next.getMonth(),
      started_day: now.getDate(),
      started_month: now.getMonth(),
      last_period_day: next.getDate(),
      last_period_month: next.getMonth(),
      currentPeriodEnd: next.getTime(),
    };
  }
  return;
}

/** Returns whether the patient already has an active subscription of this kind. `subscribe` stores nothing: it only
 *  creates an object to compare with. */
export function isSubscribed(patient: Patient, priceId: string): boolean {
  const wanted = subscribe(patient, priceId);
  return subscribedOf(patient).subscriptions.some(
    ({ amount, interval, isActive, product_name }) =>
      isActive && product_name === wanted?.product_name && amount === wanted.amount && interval === wanted.interval,
  );
}

function ended(subscription: CardSubscription): CardSubscription {
  const now = new Date();
  return Object.assign(subscription, {
    status: 'canceled',
    isActive: false,
    canceled_day: now.getDate(),
    canceled_month: now.getMonth(),
  } as const);
}

export function cancel(patient: Patient, id: unknown): CardSubscription | undefined {
  const subscription = subscribedOf(patient).subscriptions.find((one) => one.id === id);
  if (!subscription) return;
  ended(subscription);
  patient.push({ type: 'stripeSubscription', operation: 'updated', subscription });
  return subscription;
}

/** Completes a payment that belongs to no conversation. It either starts a subscription, or changes the card that pays
 *  for the patient's subscriptions. */
export function settleSubscription(patient: Patient, { otherOrderData }: PaymentOrder): void {
  const subscribed = subscribedOf(patient);
  if (otherOrderData?.isSubscriptionPaymentMethodChange) {
    subscribed.paymentMethod = { card_brand: 'Mastercard', last4: '4444', expires_on: '11/29' };
    const [subscription] = subscribed.subscriptions;
    const { paymentMethod } = subscribed;
    patient.push({ type: 'stripeSubscription', operation: 'updated', subscription, paymentMethod });
    return;
  }
  const subscription = subscribe(patient, otherOrderData?.subscriptionPriceId);
  if (!subscription) return;
  subscribed.subscriptions.push(subscription);
  patient.push({ type: 'stripeSubscription', operation: 'created', subscription });
}
