import type { FastifyRequest } from 'fastify';
import { ordersOf } from '../payments/orders';
import type { Patient, World } from '../world';
import type { Booked } from './appointments';

/** Returns the address of the provider's page where an appointment is paid, or `undefined` if nothing is due. That page
 *  leads back to `application`. */
export function payAddress(
  world: World,
  { hostname }: FastifyRequest,
  application: string,
  patient: Patient,
  { appointment, share }: Booked,
): string | undefined {
  const { aptVideoDesc: description, aptVideoPrice: price, od_id, videoPendingPay } = appointment;
  if (!videoPendingPay || !price) return;
  const orders = ordersOf(world);
  const { id } = orders.place({
    patient,
    provider: 'stripe',
    site: application,
    order: {
      price: price.price,
      currency: price.sign,
      shareId: share._id,
      description,
      paymentPurpose: 'doctorConsultationPayment',
      otherOrderData: { payForApt: od_id },
    },
  });
  return `http://${hostname}:${orders.port}/pay/${id}`;
}
