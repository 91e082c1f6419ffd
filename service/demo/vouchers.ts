import type { Voucher } from '../../src/payments';
import { daysAgo } from './texts';

const voucher = (voucherCode: string, fields: Partial<Voucher> = {}): Voucher => ({
  voucherCode,
  voucherPolicy: 'vemora-care',
  voucherPolicyName: 'Vemora Care',
  remainingCount: 5,
  consultationsCount: 5,
  expiryDate: daysAgo(-200).slice(0, 10),
  expired: false,
  ...fields,
});

/** Vouchers that partners have given to patients. */
export const vouchers = [
  voucher('HEALTH-5'),
  voucher('HEALTH-USED', { remainingCount: 0 }),
  voucher('HEALTH-OLD', { remainingCount: 2, expired: true, expiryDate: daysAgo(40).slice(0, 10) }),
  voucher('POLICY-2000', {
    voucherPolicy: 'harbour',
    voucherPolicyName: 'Harbour Health Insurance',
    remainingCount: null,
    consultationsCount: 12,
    consultationsPeriod: 'year',
    maxBookingDate: daysAgo(-180).slice(0, 10),
  }),
];

/** Returns the demo patient's voucher, which is partly used. */
export const ownVoucher = () => voucher('MARTHA-5', { remainingCount: 3 });

/** Discounts in percent, by promo code. */
export const promoCodes: Record<string, number> = { SPRING10: 10, HALF: 50, FRIEND: 100 };
