import type { Services } from '../../shell/services';
import type { PaymentOrder } from '../model/payment-order';
import { transactionErrorText } from '../rules/transaction-error';
import type { PaymentWindow } from './payment-window';

declare module '../../shell/services' {
  interface Services {
    boricaPayments: BoricaPayments;
  }
}

/** What the bank's result page hands back. */
export interface BoricaPaymentResult {
  orderId?: string | number;
  price?: number | string;
  currency?: string;
  provider?: string;
  /** empty, or names the text */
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

/** Payments by the cards of Bulgarian banks: their result comes back with what went wrong. One runs at a time. */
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

  /** Called by the result page. It is a hint to read again, never a proof of payment. */
  async onPaymentResponseWeb(status: string, result: BoricaPaymentResult = {}): Promise<void> {
    const flow = this.#flow;
    // After a reload nothing is known of the payment. Otherwise only the result of this one counts, and once.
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
