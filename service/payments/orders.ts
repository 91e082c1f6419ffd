import { createHmac } from 'node:crypto';
import type { PaymentOrder, PaymentProviderId } from '../../src/payments';
import { priceOfCase } from '../messages/cases';
import { newId, type Patient, type World } from '../world';
import { isOwed } from './owed';
import { settle } from './settle';
import { priceOfSubscription, settleSubscription } from './subscriptions';

export type PaymentAnswer = 'success' | 'fail' | 'cancel';

/** What a patient wants to pay with a provider. */
export interface PlacedOrder {
  id: string;
  patient: Patient;
  provider: PaymentProviderId;
  order: PaymentOrder;
  /** address of the application, where the provider leads back to */
  site: string;
  /** It was still to be paid when it was ordered. What an edition sells never is. */
  wasOwed: boolean;
  /** missing: the provider's page waits */
  answer?: PaymentAnswer;
  /** what the bank says about the card */
  errorKey?: string;
}

/** The orders that providers know. */
export class PaymentOrders {
  /** where the pages of the providers are; the application learns it only from their addresses */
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

  /** The one that the patient is paying. */
  lastOf(patient?: Patient): PlacedOrder | undefined {
    return [...this.#orders.values()].findLast((placed) => placed.patient === patient);
  }

  /** The provider has its answer. A second press on its page charges nothing. */
  answer(placed: PlacedOrder, answer: PaymentAnswer, errorKey = ''): void {
    if (placed.answer === 'success') return;
    Object.assign(placed, { answer, errorKey });
    // The patient may have had pages of two providers open for the same thing, and have paid on the other one.
    if (answer !== 'success' || (placed.wasOwed && !isOwed(placed.patient, placed.order))) return;
    if (placed.order.shareId) settle(placed.patient, placed.order, placed.provider);
    else settleSubscription(placed.patient, placed.order);
  }

  /** Proves that an order was placed by this service. */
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
