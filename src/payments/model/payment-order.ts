import type { Price } from './price';

export const PaymentPurpose = {
  ForDeposit: 'doctorDepositPayment',
  FullPrepayment: 'doctorFullPrepayment',
  DoctorConsultation: 'doctorConsultationPayment',
  ForSubscription: 'doctorSubscriptionPayment',
} as const;

/** The last one is a plan that waits for the doctor's approval. */
export type PaymentPurpose = (typeof PaymentPurpose)[keyof typeof PaymentPurpose] | 'doctorSubscriptionRequest';

export type CardProviderId = 'borica' | 'stripe' | 'paymaya' | 'hyperpay' | '1merchant';

/** Settled by the service itself, without a provider's page. */
export type InternalProviderId = 'vemoravoucher' | 'demopay' | 'subscription_credit';

export type PaymentProviderId = CardProviderId | 'epay' | 'paypal' | 'paymayawallet' | InternalProviderId;

/** What a caller wants paid. */
export interface PaymentDescription extends Price {
  purpose: PaymentPurpose;
  /** of the doctor's request */
  id?: string;
  name?: string;
  isPaidService?: boolean;
  /** shown below the name */
  customDesc?: string;
  /** becomes `otherOrderData` of the order */
  paymentOtherOrderData?: OtherOrderData;
  /** already paid, and deducted from `requestPrice` */
  availableDeposit?: Price;
  requestPrice?: number;
  providerPrice?: number;
  providerCurrency?: string;
}

/** What goes to the payment provider. With a provider chosen in advance it is the description with a `shareId`
 *  instead: the purpose then stands in `purpose`. */
export interface PaymentOrder extends Partial<Price> {
  paymentPurpose?: PaymentPurpose;
  purpose?: PaymentPurpose;
  /** of the doctor's request, if there is one */
  id?: string;
  /** the connection paid for; missing when the card of subscriptions changes */
  shareId?: string;
  /** for the receipt; may be empty */
  email?: string;
  name?: string;
  isPaidService?: boolean;
  otherOrderData?: OtherOrderData | null;
  /** the same, with a provider chosen in advance */
  paymentOtherOrderData?: OtherOrderData;
  /** filled when the payment starts */
  language?: string;
  description?: string;

  isWalletPayment?: boolean;
  isMadaPayment?: boolean;
  /** "1merchant" only, as `paymentToken` */
  firstName?: string;
  lastName?: string;
  paymentToken?: string;
  /** "borica" only: copy of `price` */
  amount?: number;
}

export interface OtherOrderData {
  /** an available deposit is deducted */
  depositUsed?: boolean;
  responseHours?: number;
  paidSubscriptionPlan?: object;
  isSubscriptionRequest?: boolean;
  /** appointment of the booking platform */
  payForApt?: string;
  isPaidService?: boolean;
  paidServiceName?: string;
  paidServiceId?: string;
  paidServiceCustomData?: unknown;
  responseTime?: unknown;
  /** price that a card subscription starts with */
  subscriptionPriceId?: string;
  setupLaterPayment?: boolean;
  noShareOrder?: boolean;
  isSubscriptionPaymentMethodChange?: boolean;
}
