import { openSection } from '../shell/navigation/open-section';
import type { Services } from '../shell/services';
import { takePaymentResult } from './payment-result';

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

export function registerPayments(services: Services): void {
  const { appRequests, moduleService, payloadTypes } = services;
  payloadTypes.register('stripeSubscription', {
    process: () => moduleService.getModuleByName('profile')?.refresh?.(),
  });
  appRequests.register('payment-result', (_token, link) => takePaymentResult(services, link));
  appRequests.register('add-voucher', () => openSection(services, 'profile'));
}
