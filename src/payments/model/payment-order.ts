import type { Price } from './price';

export const PaymentPurpose = {
  ForDeposit: 'doctorDepositPayment',
  FullPrepayment: 'doctorFullPrepayment',
  DoctorConsultation: 'doctorConsultationPayment',
  ForSubscription: 'doctorSubscriptionPayment',
} as const;

/** "doctorSubscriptionRequest" is for a subscription that the doctor must approve. */
export type PaymentPurpose = (typeof PaymentPurpose)[keyof typeof PaymentPurpose] | 'doctorSubscriptionRequest';

export type CardProviderId = 'borica' | 'stripe' | 'paymaya' | 'hyperpay' | '1merchant';

/** Payment methods that the service settles itself, without a payment page. */
export type InternalProviderId = 'vemoravoucher' | 'demopay' | 'subscription_credit';

export type PaymentProviderId = CardProviderId | 'epay' | 'paypal' | 'paymayawallet' | InternalProviderId;

/** Description of what is to be paid. */
export interface PaymentDescription extends Price {
  purpose: PaymentPurpose;
  /** Id of the doctor's payment request. */
  id?: string;
  name?: string;
  isPaidService?: boolean;
  /** Text that is shown below the name. */
  customDesc?: string;
  paymentOtherOrderData?: OtherOrderData;
  /** Deposit that was already paid, and is deducted from `requestPrice`. */
  availableDeposit?: Price;
  requestPrice?: number;
  providerPrice?: number;
  providerCurrency?: string;
}

/** Order of a payment, as it is sent to the service. */
export interface PaymentOrder extends Partial<Price> {
  paymentPurpose?: PaymentPurpose;
  /** Used if `paymentPurpose` is missing. */
  purpose?: PaymentPurpose;
  /** Id of the doctor's payment request, if there is one. */
  id?: string;
  /** Id of the conversation that the payment is for. Missing if the patient subscribes to a product and not to a
   *  doctor, because such a subscription doesn't belong to any conversation. */
  shareId?: string;
  /** Email address for the receipt; may be empty. */
  email?: string;
  name?: string;
  isPaidService?: boolean;
  otherOrderData?: OtherOrderData | null;
  /** Used if `otherOrderData` is missing. */
  paymentOtherOrderData?: OtherOrderData;
  /** `language` is set when the payment starts. If `description` is missing, it is set as well. */
  language?: string;
  description?: string;

  isWalletPayment?: boolean;
  isMadaPayment?: boolean;
  /** This field and the next two are only for the provider "1merchant". */
  firstName?: string;
  lastName?: string;
  paymentToken?: string;
  /** Copy of `price`, only for the provider "borica". */
  amount?: number;
}

export interface OtherOrderData {
  /** True if the deposit that the patient has paid is deducted. */
  depositUsed?: boolean;
  responseHours?: number;
  paidSubscriptionPlan?: object;
  isSubscriptionRequest?: boolean;
  /** Id of the appointment in the booking platform. */
  payForApt?: string;
  isPaidService?: boolean;
  paidServiceName?: string;
  paidServiceId?: string;
  paidServiceCustomData?: unknown;
  responseTime?: unknown;
  /** Id of the price that the patient subscribes to by card. */
  subscriptionPriceId?: string;
  setupLaterPayment?: boolean;
  noShareOrder?: boolean;
  isSubscriptionPaymentMethodChange?: boolean;
}
