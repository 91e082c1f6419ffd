import { openSection } from '../shell/navigation/open-section';
import type { Services } from '../shell/services';
import { takePaymentResult } from './payment-result';

export function registerPayments(services: Services): void {
  const { appRequests, featureParts, moduleService, payloadTypes } = services;
  featureParts.add('payments', { load: async () => (await import('./services')).createPaymentServices });
  payloadTypes.register('stripeSubscription', {
    process: () => moduleService.getModuleByName('profile')?.refresh?.(),
  });
  appRequests.register('payment-result', (_token, link) => takePaymentResult(services, link));
  appRequests.register('add-voucher', () => openSection(services, 'profile'));
}
