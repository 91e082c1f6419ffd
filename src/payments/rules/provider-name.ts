import { texts } from '../../localization';
import type { PaymentProviderId } from '../model/payment-order';

const names: Partial<Record<PaymentProviderId, () => string>> = {
  epay: () => 'ePay',
  paypal: () => 'PayPal',
  paymayawallet: () => texts.eWallet,
};

/** Returns the name of a payment method. All card providers have the name "card", because patients don't know the
 *  company that handles their card payments. */
export const providerName = (id?: PaymentProviderId): string => (id && names[id]?.()) || texts.card;
