import { texts } from '../../localization';
import type { Services } from '../../shell/services';
import { addSubscriptionView, subscriptionsView } from '../subscriptions/views';
import { openedLast } from './payment-window';

declare module '../../shell/services' {
  interface Services {
    onPaymentReady(status?: string): Promise<void>;
  }
}

/** Result pages that stay open, because they show the result themselves. */
const STAYING = /hyperpay-result|1merchant-result\/fail/;

type TagManaged = typeof globalThis & { dataLayer?: object[] };

/** Returns whether the payment window can be closed. Pages of our own site can be closed, unless they show the result
 *  themselves (`STAYING`). On a provider's page, reading the address throws. That page stays open, because the patient
 *  has already started the next payment there. */
function isOver(window: Window): boolean {
  try {
    return !STAYING.test(window.location.pathname);
  } catch {
    return false;
  }
}

/** Creates the function `onPaymentReady`, which a payment's result page calls, sometimes twice. The call is no proof of
 *  a payment, so the function reloads the data from the service. The function closes the payment window without waiting
 *  for the data. If it waited, the patient could open a window for the next payment, and that window would be closed
 *  instead. */
export function createPaymentReady(services: Services): Services['onPaymentReady'] {
  let refreshing: Promise<unknown> | undefined;
  /** Payment window whose success was already reported to the page's analytics. */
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
      // `addSubscriptionView` stays open after a failed or cancelled payment, so that the patient can try again.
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
