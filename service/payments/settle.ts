import type { PaymentOrder, PaymentProviderId, SharePayment } from '../../src/payments';
import { connectionsOf } from '../doctors/connections';
import { collection } from '../entities/kinds';
import { newId, type Patient } from '../world';

const PENDING = 1;
const PAID = 2;

/** Marks what a doctor has asked for as paid, or adds what the patient pays beforehand. */
export function settle(patient: Patient, { shareId }: PaymentOrder, provider: PaymentProviderId): void {
  const share = connectionsOf(patient).find(({ _id }) => _id === shareId);
  if (!share) return;
  const paid = { status: PAID, provider, settleDate: new Date().toISOString() } as const;
  const payments = share.payments ?? [];
  const asked = payments.findLast(({ status }) => status === PENDING);
  const next: SharePayment[] = asked
    ? payments.map((payment) => (payment === asked ? { ...payment, ...paid } : payment))
    : [...payments, { id: newId(), paymentId: newId(), ...paid }];
  collection(patient, 'share').update(share, { payments: next });
}
