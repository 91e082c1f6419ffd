export { askPaymentView } from './case/view';
export type { PrepaymentDescription } from './choice/consultation-prepayment-view-model';
export { payConsultationView, paySubscriptionView } from './choice/views';
export type { CasePayment, CasePaymentResult, CasePrice } from './model/case-payment';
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
export type { PaidService, Voucher } from './model/payment-settings';
export type { DoctorPrice, Price } from './model/price';
export { type DoctorPrepayment, PaymentStatus, type SharePayment } from './model/share-payments';
export type { PromoCode } from './price-service';
export { getPrepaymentInfo, type PrepaymentInfo } from './rules/prepayment-info';
export { priceParts } from './rules/price-parts';
export { addSubscriptionView, subscriptionsView } from './subscriptions/views';
