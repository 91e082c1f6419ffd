import type { Share } from '../../doctors';
import { texts } from '../../localization';
import { InOrder } from '../../shell/requests/in-order';
import type { Services } from '../../shell/services';
import type { CasePayment, CasePaymentResult } from '../model/case-payment';
import { AskPaymentViewModel } from './ask-payment-view-model';
import { askPaymentView } from './view';

declare module '../../shell/services' {
  interface Services {
    casePayments: CasePayments;
  }
}

/** A payment whose window is open, and which waits for its case. */
interface PreparedPayment {
  start(shareId: string): Promise<void>;
  cancel(): void;
}

/** Cases for the service's own doctors are paid once they are stored. */
export class CasePayments {
  readonly #choices = new InOrder();

  constructor(private readonly services: Services) {}

  createStep(): AskPaymentViewModel {
    return new AskPaymentViewModel(this.services);
  }

  /** Called in the press that chose the payment: later a browser opens no window. Nothing for a free case. */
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

  /** Lets the patient pay for a case that was sent without. */
  payWaiting(share: Share): void {
    const step = this.createStep();
    step.promoCode = share.promoCode;
    step.bind('done', ({ result }) => void this.#payWaiting(step, share, result));
    step.bind('settled', () => this.services.viewService.leave(step));
    step.loadForShare(askPaymentView, share);
  }

  /** The case keeps the promo code and the response time: without them the patient would pay another price than was shown.
   *  Answers false for one that no longer waits for its payment. */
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

  /** The choice stays open until the service has it. */
  async #payWaiting(step: AskPaymentViewModel, share: Share, result: CasePaymentResult): Promise<void> {
    const { dialogs, loadingTool, moduleService, viewService } = this.services;
    const { _id } = share;
    const payment = this.prepare(result);
    let isStarted = false;
    const update = async () => {
      const isOwed = await this.choose(share, result);
      // Who pays later finds what was chosen now, also after a step back meanwhile.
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
