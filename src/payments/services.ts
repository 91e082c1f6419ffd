import type { Services } from '../shell/services';
import { ConsultationTimeChecker } from './consultation-time-checker';
import { PrepaymentDefinition } from './prepayment-definition';
import { PriceService } from './price-service';
import { SubscriptionDefinition } from './subscription-definition';
import { VoucherService } from './voucher-service';

export function createPaymentServices(services: Services): void {
  services.priceService = new PriceService(services);
  services.voucherService = new VoucherService(services);
  services.consultationTimeChecker = new ConsultationTimeChecker(services);
  services.prepaymentDefinition = new PrepaymentDefinition(services);
  services.subscriptionDefinition = new SubscriptionDefinition(services);
}
