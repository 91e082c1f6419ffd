/*
 * Creates the objects that handle payments and puts them on the shared `services` object. It is
 * the function that the 'payments' feature part loads, so callers elsewhere wait for that part
 * before they read these fields.
 */
import type { Services } from '../shell/services';
import { CasePayments } from './case/case-payments';
import { ConsultationTimeChecker } from './consultation-time-checker';
import { OwedPayments } from './owed-payments';
import { PaymentService } from './payment-service';
import { PrepaymentDefinition } from './prepayment-definition';
import { PrepaymentService } from './prepayment-service';
import { PriceService } from './price-service';
import { SubscriptionDefinition } from './subscription-definition';
import { SubscriptionViewModel } from './subscriptions/subscription-view-model';
import { SubscriptionsService } from './subscriptions/subscriptions-service';
import { VoucherService } from './voucher-service';
import { BoricaPayments } from './windows/borica-payments';
import { createPaymentReady } from './windows/payment-ready';

export function createPaymentServices(services: Services): void {
  services.priceService = new PriceService(services);
  services.voucherService = new VoucherService(services);
  services.consultationTimeChecker = new ConsultationTimeChecker(services);
  services.prepaymentDefinition = new PrepaymentDefinition(services);
  // Keeps the `services` object and reads `consultationTimeChecker` from it when a subscription is
  // applied.
  services.subscriptionDefinition = new SubscriptionDefinition(services);
  services.owedPayments = new OwedPayments(services);
  // `publishPayments` takes the presence of this field as the sign that a payment can start
  // immediately. No `await` may come between these assignments, or a clinic's script could start a
  // payment while later fields are still unset.
  services.paymentService = new PaymentService(services);
  services.casePayments = new CasePayments(services);
  services.boricaPayments = new BoricaPayments(services);
  services.onPaymentReady = createPaymentReady(services);
  services.prepaymentService = new PrepaymentService(services);
  services.subscriptionsService = new SubscriptionsService(services);
  services.subscriptionViewModel = new SubscriptionViewModel(services);
}
