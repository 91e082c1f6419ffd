import type { Services } from '../shell/services';
import { clientApi } from './client-api/vemora-patient-app';
import type { PaymentOrder, PaymentProviderId } from './model/payment-order';

/** Publishes functions for the scripts of clinics, and for the pages that show the result of a payment. These functions
 *  may be called before the code for payments has loaded. */
export function publishPayments(services: Services): void {
  const { featureParts, publicNames } = services;
  // `{}` skips the check whether the payment is still owed, because only the clinic's script can know that.
  const start = (provider: PaymentProviderId, order: PaymentOrder) =>
    void services.paymentService.startPayment(provider, order, undefined, {});
  const { Payments } = clientApi().Lib ?? {};
  // Starts the payment immediately if its code has loaded, because browsers open a window only during a press.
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
