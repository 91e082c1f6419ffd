import type { Services } from '../../shell/services';
import type { PaymentOrder } from '../model/payment-order';
import { transactionErrorText } from '../rules/transaction-error';
import type { PaymentWindow } from './payment-window';

declare module '../../shell/services' {
  interface Services {
    boricaPayments: BoricaPayments;
  }
}

/** Data that the bank's result page passes to the application. */
export interface BoricaPaymentResult {
  orderId?: string | number;
  price?: number | string;
  currency?: string;
  provider?: string;
  /** Key of an error text; may be empty. */
  errorKey?: string;
}

interface BoricaReply {
  url: string;
  orderId: string | number;
}

interface Flow {
  window: PaymentWindow;
  shareId?: string;
  orderId?: string;
  isOver?: boolean;
}

/** Payments with cards of Bulgarian banks. The bank's result page tells the application why a payment has failed. Only
 *  one payment runs at a time. */
export class BoricaPayments {
  #flow?: Flow;

  constructor(private readonly services: Services) {}

  async openPaymentWindow(order: PaymentOrder, window: PaymentWindow): Promise<void> {
    const { dialogs, loadingTool, requests } = this.services;
    const flow: Flow = { window, shareId: order.shareId };
    this.#flow = flow;
    this.#track('startBoricaPayment');
    loadingTool.showLoading();
    try {
      const body = { ...order, amount: order.price };
      const reply = await requests.postJSON<BoricaReply>('requestBorica', body, { addPrivateKey: true });
      flow.orderId = String(reply.orderId);
      this.#track('navigateBoricaPayment');
      window.open(reply.url, flow.orderId);
    } catch (error) {
      window.close();
      void dialogs.showMessage(error);
    } finally {
      loadingTool.hideLoading();
    }
  }

  /** Called by the bank's result page. Don't trust `status`: only the service knows whether the patient has paid. */
  async onPaymentResponseWeb(status: string, result: BoricaPaymentResult = {}): Promise<void> {
    const flow = this.#flow;
    // After a reload, the page doesn't know the payment any more, so it accepts every result. Otherwise, only the first
    // result of the current payment counts.
    if (flow && (flow.isOver || flow.orderId !== String(result.orderId))) return;
    if (flow) flow.isOver = true;
    flow?.window.close();
    await this.#onPaymentResponse(status, result, flow?.shareId);
  }

  async #onPaymentResponse(status: string, { errorKey }: BoricaPaymentResult, shareId?: string): Promise<void> {
    this.#track('PaymentResult', status);
    const { dialogs, moduleService } = this.services;
    if (status === 'fail') {
      void dialogs.showMessage(transactionErrorText(errorKey));
      return;
    }
    if (status !== 'success') return;
    const messages = moduleService.getModuleByName('messages');
    await (shareId ? messages?.refreshThreadView(shareId) : messages?.checkForNewMessages());
  }

  #track(action: string, label = ''): void {
    const { page, reports } = this.services;
    const details = [reports.getTrackDetails(), ...(page.isNativeShell ? ['app'] : []), label];
    reports.trackEvent('doctorPayment', action, details.join(' '));
  }
}
