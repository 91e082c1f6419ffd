import { texts } from '../../localization';
import type { Services } from '../../shell/services';
import { addSubscriptionView, subscriptionsView } from '../subscriptions/views';
import { openedLast } from './payment-window';

declare module '../../shell/services' {
  interface Services {
    onPaymentReady(status?: string): Promise<void>;
  }
}

/** They tell the patient how it went, so they stay. */
const STAYING = /hyperpay-result|1merchant-result\/fail/;

type TagManaged = typeof globalThis & { dataLayer?: object[] };

/** Whether the window shows a result. While it shows a provider's page, another payment runs in it. */
function isOver(window: Window): boolean {
  try {
    return !STAYING.test(window.location.pathname);
  } catch {
    return false;
  }
}

/** Called by the site's result pages on the window that opened them, perhaps more than once. It is a hint to read again,
 *  never a proof of payment. It waits for nothing before it closes their window: the last one may soon be that of the next
 *  payment. */
export function createPaymentReady(services: Services): Services['onPaymentReady'] {
  let refreshing: Promise<unknown> | undefined;
  /** the window whose success was counted */
  let counted: Window | null | undefined;

  const refresh = (): Promise<unknown> => {
    refreshing ??= services.featureParts
      .ready('messages')
      .then(() => services.messageController.refresh(true))
      .finally(() => {
        refreshing = undefined;
      });
    return refreshing;
  };

  return async (status) => {
    const { dialogs, reports, viewService } = services;
    const isUnpaid = status === 'fail' || status === 'cancel';
    try {
      const reading = refresh();
      const shown = viewService.getCurrentViewId();
      if (shown === subscriptionsView.viewId) void services.subscriptionViewModel.loadSubscriptions();
      // Whoever has paid nothing may try again.
      else if (shown === addSubscriptionView.viewId && !isUnpaid) services.subscriptionViewModel.comeBack();
      const window = openedLast.vemoraPayment_lastOpenedWin;
      if (window && isOver(window)) {
        window.close();
        if (status === 'fail') void dialogs.showMessage(texts.payPalFail);
      }
      if (status === 'success' && !(window && window === counted)) {
        counted = window;
        const page = globalThis as TagManaged;
        page.dataLayer ??= [];
        page.dataLayer.push({ event: 'payment_success' });
      }
      await reading;
    } catch (error) {
      reports.trackError(error);
    }
  };
}
