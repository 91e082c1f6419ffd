import { texts } from '../localization';
import type { Services } from '../shell/services';
import { takePaymentResult } from './payment-result';
import { claimLinkedVoucher } from './voucher-link';
import { loadVouchers } from './vouchers/load-vouchers';
import { enterVoucherView, userVoucherView } from './vouchers/views';

const VOUCHER_ICON =
  'M12 1.8 3.8 4.9v6.3c0 5.1 3.4 9.3 8.2 11 4.8-1.7 8.2-5.9 8.2-11V4.9zm1.2 14.4h-2.4v-3H7.8v-2.4h3v-3h2.4v3h3v2.4h-3z';

export function registerPayments(services: Services): void {
  const { appRequests, dialogs, featureParts, moduleService, navigation, payloadTypes, viewService } = services;
  featureParts.add('payments', { load: async () => (await import('./services')).createPaymentServices });
  viewService.registerViews([enterVoucherView, userVoucherView]);
  services.profileRows.push({
    name: 'vouchers',
    text: texts.voucherTitleShort,
    icon: VOUCHER_ICON,
    group: 'family',
    order: 40,
    isOfParent: true,
    open: () =>
      void navigation
        .guardSlowPromise(loadVouchers(services).then((openVouchers) => openVouchers()))
        .catch((error) => dialogs.showMessage(error)),
  });
  payloadTypes.register('stripeSubscription', {
    process: () => moduleService.getModuleByName('profile')?.refresh?.(),
  });
  appRequests.register('payment-result', (_token, link) => takePaymentResult(services, link));
  // The other requests don't wait for the service's answer.
  appRequests.register('add-voucher', (code) => void claimLinkedVoucher(services, code));
}
