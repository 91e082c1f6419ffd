import type { Services } from '../shell/services';
import { clientApi } from './client-api/vemora-patient-app';
import type { PaymentOrder, PaymentProviderId } from './model/payment-order';

/** What result pages and scripts of editions call. It is there from the start: a payment may come back to a page that was
 *  loaded anew meanwhile. */
export function publishPayments(services: Services): void {
  const { featureParts, publicNames } = services;
  // What an edition sells, only its script knows: no record here says whether that is still to be paid.
  const start = (provider: PaymentProviderId, order: PaymentOrder) =>
    void services.paymentService.startPayment(provider, order, undefined, {});
  const { Payments } = clientApi().Lib ?? {};
  // At once if possible: browsers open a window only during the press.
  Payments?.connect((provider, order) => {
    if ('paymentService' in services) start(provider, order);
    else void featureParts.ready('payments').then(() => start(provider, order));
  });

  publicNames.ofPage({
    vemoraPayment_lastOpenedWin: undefined,
    onPaymentReady: async (status?: string) => {
      await featureParts.ready('payments');
      await services.onPaymentReady(status);
    },
  });
}
