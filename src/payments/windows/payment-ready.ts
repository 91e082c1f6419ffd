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

/** Returns whether the payment window can be closed. */
function isOver(window: Window): boolean {
  try {
    return !STAYING.test(window.location.pathname);
  } catch {
    // Access is denied if the window shows a provider's page, where the patient may still be paying.
    return false;
  }
}

/** Creates the function that the result page of a payment calls when the payment has ended. The function reads the
 *  conversations again, closes the payment window, and reports a successful payment to the page's analytics. The result
 *  page sometimes calls it twice for the same payment, so a payment is reported only the first time. */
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
      // Reads the conversations from the service again. They contain whether the patient has paid, and only the service
      // knows this for certain.
      const reading = refresh();
      const shown = viewService.getCurrentViewId();
      if (shown === subscriptionsView.viewId) void services.subscriptionViewModel.loadSubscriptions();
      // `addSubscriptionView` stays open after a failed or cancelled payment, so that the patient can try again.
      else if (shown === addSubscriptionView.viewId && !isUnpaid) services.subscriptionViewModel.comeBack();
      // `openedLast` has to be read before `await reading`. While the function waits, the patient may open a window for
      // another payment, and that window would then be closed instead of this one.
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
