import type { Services } from '../shell/services';

export type {
  ConsultationSetting,
  CurrentSubscription,
  DoctorPaymentState,
  PrepaymentDef,
  SubscriptionDef,
  SubscriptionPlan,
} from './model/doctor-terms';
export type { PaymentCardFields, PaymentMessage, PaymentMessageFields, PriceParts } from './model/payment-message';
export {
  type PaymentDescription,
  type PaymentOrder,
  type PaymentProviderId,
  PaymentPurpose,
} from './model/payment-order';
export type { DoctorPrice, Price } from './model/price';
export { type DoctorPrepayment, PaymentStatus, type SharePayment } from './model/share-payments';

/** Notifications that `services.payloadTypes` hands to this feature. */
export type PaymentsPayloadType = 'stripeSubscription';

/** Links and requests that `services.appRequests` hands to this feature. */
export type PaymentsAppRequest = 'payment-result' | 'add-voucher';

export function registerPayments(_services: Services): void {
  // Nothing of it starts with the page.
}
