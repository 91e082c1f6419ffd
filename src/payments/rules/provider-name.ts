import { texts } from '../../localization';
import type { PaymentProviderId } from '../model/payment-order';

const names: Partial<Record<PaymentProviderId, () => string>> = {
  epay: () => 'ePay',
  paypal: () => 'PayPal',
  paymayawallet: () => texts.eWallet,
};

/** Patients know cards, whoever takes them. */
export const providerName = (id?: PaymentProviderId): string => (id && names[id]?.()) || texts.card;
