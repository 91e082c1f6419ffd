import type { FastifyRequest } from 'fastify';
import { ordersOf } from '../payments/orders';
import type { Patient, World } from '../world';
import type { Booked } from './appointments';

/** The provider's page where an appointment is paid for, if it waits for that. `application` is where it leads back to. */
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
