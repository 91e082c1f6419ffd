import type { Services } from '../shell/services';
import { takePaymentResult } from './payment-result';
import { claimLinkedVoucher } from './voucher-link';

export function registerPayments(services: Services): void {
  const { appRequests, featureParts, moduleService, payloadTypes } = services;
  featureParts.add('payments', { load: async () => (await import('./services')).createPaymentServices });
  payloadTypes.register('stripeSubscription', {
    process: () => moduleService.getModuleByName('profile')?.refresh?.(),
  });
  appRequests.register('payment-result', (_token, link) => takePaymentResult(services, link));
  // The other requests don't wait for the service's answer.
  appRequests.register('add-voucher', (code) => void claimLinkedVoucher(services, code));
}
