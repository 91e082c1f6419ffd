/*
 * Connects payments to the rest of the application at startup, while the code that carries them
 * out loads later. Views, profile rows, the notification type and the link handlers are registered
 * at once. Their callbacks wait for the feature part, or for `loadVouchers`, before they use what
 * it provides. Everything works on the same `services` object, which `createPaymentServices` fills
 * in.
 */
import { config } from '../config';
import { texts } from '../localization';
import type { Services } from '../shell/services';
import { askPaymentView } from './case/view';
import { payConsultationView, paySubscriptionView } from './choice/views';
import { takePaymentResult } from './payment-result';
import { publishPayments } from './publish';
import { addSubscriptionView, subscriptionsView } from './subscriptions/views';
import { claimLinkedVoucher } from './voucher-link';
import { loadVouchers } from './vouchers/load-vouchers';
import { enterVoucherView, userVoucherView } from './vouchers/views';

const CARD_ICON = 'M4 5h16a2 2 0 0 1 2 2v10a2 2 0 0 1-2 2H4a2 2 0 0 1-2-2V7a2 2 0 0 1 2-2zm0 4.5V17h16V9.5zm2 4h5v2H6z';
const VOUCHER_ICON =
  'M12 1.8 3.8 4.9v6.3c0 5.1 3.4 9.3 8.2 11 4.8-1.7 8.2-5.9 8.2-11V4.9zm1.2 14.4h-2.4v-3H7.8v-2.4h3v-3h2.4v3h3v2.4h-3z';

export function registerPayments(services: Services): void {
  // Only what exists at startup is taken out here. Payment services such as
  // `subscriptionViewModel` must be read from `services` after the wait, because they are assigned
  // later.
  const { appRequests, dialogs, featureParts, navigation, payloadTypes, viewService } = services;
  // The dynamic import keeps the payment services out of the startup code. `load` returns the
  // function that creates them and doesn't call it.
  featureParts.add('payments', { load: async () => (await import('./services')).createPaymentServices });
  viewService.registerViews([
    enterVoucherView,
    userVoucherView,
    askPaymentView,
    payConsultationView,
    paySubscriptionView,
    subscriptionsView,
    addSubscriptionView,
  ]);
  services.profileRows.push({
    name: 'vouchers',
    text: texts.voucherTitleShort,
    icon: VOUCHER_ICON,
    group: 'family',
    order: 40,
    isShown: () => !services.user.isShare,
    // `loadVouchers` gives a function that opens the vouchers. A failure while loading or in that
    // call ends in the same message.
    open: () =>
      void navigation
        .guardSlowPromise(loadVouchers(services).then((openVouchers) => openVouchers()))
        .catch((error) => dialogs.showMessage(error)),
  });
  addSubscriptionRow(services);
  publishPayments(services);
  payloadTypes.register('stripeSubscription', {
    process: async (payload) => {
      await featureParts.ready('payments');
      services.subscriptionViewModel.handleSubscriptionNotification(payload);
    },
  });
  appRequests.register('payment-result', (_token, link) => takePaymentResult(services, link));
  appRequests.register('add-voucher', async (code) => {
    // The argument is awaited first, so claiming starts only once the vouchers' code has loaded.
    await claimLinkedVoucher(services, code, await loadVouchers(services));
  });
}

function addSubscriptionRow(services: Services): void {
  services.profileRows.push({
    name: 'subscriptions',
    text: texts.subscriptionsTitle,
    icon: CARD_ICON,
    group: 'family',
    order: 45,
    // Only some clinics' editions sell subscriptions. Visitors of a shared record don't see this row.
    isShown: () => config.featuresConfig.enableSubscriptions && !services.user.isShare,
    open: () =>
      services.viewService.navigateToView(subscriptionsView, async () => {
        // The view model doesn't exist before this wait. It is rendered before it is handed to the
        // view.
        await services.featureParts.ready('payments');
        services.subscriptionViewModel.render();
        return services.subscriptionViewModel;
      }),
  });
}
