import type { CardProviderId, PaymentProviderId } from '../model/payment-order';

declare module '../../shell/user/user-data' {
  interface CustomData {
    /** the card provider of this patient is one of these */
    cardPaymentProviders?: string[];
    /** offered beside cards */
    paymentProviders?: string[];
    /** pays without money */
    isDemoUser?: boolean;
  }
}

interface Offer {
  cardPaymentProviders?: string[];
  paymentProviders?: string[];
}

export const defaultCardProviders: CardProviderId[] = ['borica', 'stripe', 'paymaya', 'hyperpay', '1merchant'];

/** The ways to pay that one patient has with one doctor. */
export interface AllowedProviders {
  /** empty: no cards */
  cardProvider: CardProviderId | '';
  isOtherCardProvider: boolean;
  /** It has a button of its own for Mada cards. */
  isHyperPayCardProvider: boolean;
  shouldShowPayPal: boolean;
  shouldShowEpay: boolean;
  shouldShowPayMayaWallet: boolean;
  /** in the order in which they are offered */
  names: PaymentProviderId[];
  multipleProviders: boolean;
}

/** `location`: country code of the doctor. Bulgarian banks take cards only for Bulgarian doctors. */
export function GetCardProvider(location: string, { cardPaymentProviders }: Offer): CardProviderId | '' {
  const taken: string[] = cardPaymentProviders ?? defaultCardProviders;
  const known = taken.filter((id): id is CardProviderId => defaultCardProviders.includes(id as CardProviderId));
  if (known.length < 2) return known[0] ?? '';
  if (location === 'bg' && known.includes('borica')) return 'borica';
  return known.find((id) => id !== 'borica') ?? '';
}

export function getAllowedProviders(location: string, offer: Offer): AllowedProviders {
  const others = offer.paymentProviders ?? [];
  const cardProvider = GetCardProvider(location, offer);
  const shouldShowPayPal = others.includes('paypal');
  const shouldShowEpay = others.includes('epay') && location === 'bg';
  const shouldShowPayMayaWallet = others.includes('paymayawallet');
  const names: PaymentProviderId[] = [];
  if (cardProvider) names.push(cardProvider);
  if (shouldShowPayPal) names.push('paypal');
  if (shouldShowEpay) names.push('epay');
  if (shouldShowPayMayaWallet) names.push('paymayawallet');
  return {
    cardProvider,
    isOtherCardProvider: cardProvider !== '' && cardProvider !== 'hyperpay',
    isHyperPayCardProvider: cardProvider === 'hyperpay',
    shouldShowPayPal,
    shouldShowEpay,
    shouldShowPayMayaWallet,
    names,
    multipleProviders: names.length > 1,
  };
}
