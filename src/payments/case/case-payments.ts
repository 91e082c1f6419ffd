import type { Share } from '../../doctors';
import { texts } from '../../localization';
import { KeyedQueue } from '../../shell/requests/keyed-queue';
import type { Services } from '../../shell/services';
import type { CasePayment, CasePaymentResult } from '../model/case-payment';
import { AskPaymentViewModel } from './ask-payment-view-model';
import { askPaymentView } from './view';

declare module '../../shell/services' {
  interface Services {
    casePayments: CasePayments;
  }
}

/** Payment that waits until its case is stored. Its window is opened beforehand, because browsers only allow a new
 *  window directly after a click. `start` begins the payment in that window. */
interface PreparedPayment {
  start(shareId: string): Promise<void>;
  cancel(): void;
}

/** Payments for cases that go to the service's own doctors. A case is stored first and paid afterwards. */
export class CasePayments {
  readonly #choices = new KeyedQueue();

  constructor(private readonly services: Services) {}

  createStep(): AskPaymentViewModel {
    return new AskPaymentViewModel(this.services);
  }

  /** Opens the payment window. This must happen directly in the press, because browsers block windows that open
   *  later. Returns undefined for a free case. */
  prepare({ caseTransaction, email, isPaymentOrder }: CasePayment): PreparedPayment | undefined {
    if (!isPaymentOrder || !caseTransaction) return;
    const { owedPayments, paymentService } = this.services;
    const { provider, ...order } = caseTransaction;
    const window = paymentService.preparePaymentWindow(provider);
    return {
      start: async (shareId) => {
        await paymentService.startPayment(provider, { ...order, email, shareId }, window);
        if (window) owedPayments.followWindow({ isWaitingCase: true, shareId }, window);
      },
      cancel: () => window?.close(),
    };
  }

  /** Lets the patient pay for a case that was sent without a payment. */
  payWaiting(share: Share): void {
    const step = this.createStep();
    step.promoCode = share.promoCode;
    step.bind('done', ({ result }) => void this.#payWaiting(step, share, result));
    step.bind('settled', () => this.services.viewService.leave(step));
    step.loadForShare(askPaymentView, share);
  }

  /** Stores the choices that the price depends on. Resolves with false if the case no longer waits for its payment. */
  choose({ _id, requestData }: Share, result: Partial<CasePaymentResult>): Promise<boolean> {
    const { owedPayments, requests } = this.services;
    const { promoCode = '', urgent } = result;
    const body = { ...result, promoCode, shareId: _id, requestData: { ...requestData, urgent } };
    return this.#choices.do([_id], async () => {
      const isOwed = await owedPayments.ask({ isWaitingCase: true, shareId: _id });
      if (isOwed) await requests.postJSON('updateCasePaid', body);
      return isOwed;
    });
  }

  /** Saves the promo code and how soon the patient wants a reply, and then starts the payment. */
  async #payWaiting(step: AskPaymentViewModel, share: Share, result: CasePaymentResult): Promise<void> {
    const { dialogs, loadingTool, moduleService, viewService } = this.services;
    const { _id } = share;
    const payment = this.prepare(result);
    let isStarted = false;
    const update = async () => {
      const isOwed = await this.choose(share, result);
      // Reloads the conversation, because its promo code and response time may have changed. The case may also no
      // longer wait for a payment.
      void moduleService.getModuleByName('messages')?.refreshThreadView(_id!);
      if (!isOwed) void dialogs.showMessage(texts.nothingToPay);
      return () => {
        viewService.leave(step);
        isStarted = isOwed;
        if (isOwed && payment) void payment.start(_id!);
      };
    };
    await step.submit(() => {
      const updating = update();
      loadingTool.guardSlowRead(updating);
      return updating.catch((error) => void dialogs.showMessage(error));
    });
    if (!isStarted) payment?.cancel();
  }
}
