import type { PaymentProviderId, PaymentPurpose } from './payment-order';

/** Price of a case. The service returns two of them: first the standard one, then the urgent one. */
export interface CasePrice {
  originalAmount: number;
  originalCurrency: string;
  transaction_id?: string;
}

/** Fields of `CasePaymentResult` that are needed to start the payment. */
export type CasePayment = Partial<Pick<CasePaymentResult, 'caseTransaction' | 'email' | 'isPaymentOrder'>>;

/** The patient's choice of how to pay for a case. It is stored with the case. */
export interface CasePaymentResult {
  urgent: boolean;
  /** Email address for the receipt; may be empty. */
  email: string;
  currency: string;
  /** Promo code for which the service deducts a discount. */
  promoCode?: string;
  /** True if there is nothing to pay. */
  isFreeCase?: boolean;
  /** True if a payment starts when the case is stored. */
  isPaymentOrder?: boolean;
  transactionId?: string;
  /** Payment with the full price. The service deducts the discount for `promoCode` itself. */
  caseTransaction?: { price: number; currency: string; provider?: PaymentProviderId; paymentPurpose: PaymentPurpose };
}
