import type { PaymentProviderId, PaymentPurpose } from './payment-order';

/** What the service asks for a case: the first one is standard, the second urgent. */
export interface CasePrice {
  originalAmount: number;
  originalCurrency: string;
  transaction_id?: string;
}

/** What a payment needs of it. */
export type CasePayment = Partial<Pick<CasePaymentResult, 'caseTransaction' | 'email' | 'isPaymentOrder'>>;

/** How the patient has chosen to pay for a case. It becomes a part of the case itself. */
export interface CasePaymentResult {
  urgent: boolean;
  /** for the receipt; may be empty */
  email: string;
  currency: string;
  /** The service takes the discount off. */
  promoCode?: string;
  /** Nothing is left to pay. */
  isFreeCase?: boolean;
  /** The payment starts once the case is stored. */
  isPaymentOrder?: boolean;
  transactionId?: string;
  /** without the discount */
  caseTransaction?: { price: number; currency: string; provider?: PaymentProviderId; paymentPurpose: PaymentPurpose };
}
