import { createHmac } from 'node:crypto';
import type { PaymentOrder, PaymentProviderId } from '../../src/payments';
import { priceOfCase } from '../messages/cases';
import { newId, type Patient, type World } from '../world';
import { isOwed } from './owed';
import { settle } from './settle';
import { priceOfSubscription, settleSubscription } from './subscriptions';

export type PaymentAnswer = 'success' | 'fail' | 'cancel';

/** Order that a patient has placed with a payment provider. */
export interface PlacedOrder {
  id: string;
  patient: Patient;
  provider: PaymentProviderId;
  order: PaymentOrder;
  /** address of the application, to which the provider leads back */
  site: string;
  /** result of `isOwed` when the order was placed; false if the patient had already paid, and buys the same thing
   *  again */
  wasOwed: boolean;
  /** result of the payment; missing while the provider's page waits for the patient */
  answer?: PaymentAnswer;
  /** key of the error with which the bank has refused the card */
  errorKey?: string;
}

/** Orders that the payment providers know. */
export class PaymentOrders {
  /** port of the website with the payment providers' pages */
  port = 0;
  readonly #orders = new Map<string, PlacedOrder>();
  readonly #secret = newId();

  place({ order, patient, ...fields }: Omit<PlacedOrder, 'id' | 'wasOwed'>): PlacedOrder {
    const asked = { ...order, price: priceOfCase(patient, order), ...priceOfSubscription(patient, order) };
    const placed = { ...fields, patient, order: asked, id: newId(), wasOwed: isOwed(patient, asked) };
    this.#orders.set(placed.id, placed);
    return placed;
  }

  find(id: unknown): PlacedOrder | undefined {
    return this.#orders.get(String(id));
  }

  /** Returns the patient's latest order. */
  lastOf(patient?: Patient): PlacedOrder | undefined {
    return [...this.#orders.values()].findLast((placed) => placed.patient === patient);
  }

  /** Stores the provider's answer and completes a successful payment. Idempotent: a second press on the provider's page
   *  charges nothing. */
  answer(placed: PlacedOrder, answer: PaymentAnswer, errorKey = ''): void {
    if (placed.answer === 'success') return;
    Object.assign(placed, { answer, errorKey });
    // If the patient has meanwhile paid for the same thing in another window, there is nothing to complete.
    if (answer !== 'success' || (placed.wasOwed && !isOwed(placed.patient, placed.order))) return;
    if (placed.order.shareId) settle(placed.patient, placed.order, placed.provider);
    else settleSubscription(placed.patient, placed.order);
  }

  /** Returns a checksum that proves that this service has placed the order. */
  checksum(encoded: string): string {
    return createHmac('sha256', this.#secret).update(encoded).digest('base64');
  }
}

const known = new WeakMap<World, PaymentOrders>();

export function ordersOf(world: World): PaymentOrders {
  const orders = known.get(world) ?? new PaymentOrders();
  known.set(world, orders);
  return orders;
}
