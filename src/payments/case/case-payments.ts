import type { Share } from '../../doctors';
import type { Services } from '../../shell/services';
import type { CasePaymentResult } from '../model/case-payment';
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
  constructor(private readonly services: Services) {}

  createStep(): AskPaymentViewModel {
    return new AskPaymentViewModel(this.services);
  }

  /** Called in the press that chose the payment: later a browser opens no window. Nothing for a free case. */
  prepare({
    caseTransaction,
    email,
    isPaymentOrder,
  }: Partial<Pick<CasePaymentResult, 'caseTransaction' | 'email' | 'isPaymentOrder'>>): PreparedPayment | undefined {
    if (!isPaymentOrder || !caseTransaction) return;
    const { paymentService } = this.services;
    const { provider, ...order } = caseTransaction;
    const window = paymentService.preparePaymentWindow(provider);
    return {
      start: (shareId) => paymentService.startPayment(provider, { ...order, email, shareId }, window),
      cancel: () => window?.close(),
    };
  }

  /** Lets the patient pay for a case that was sent without. */
  payWaiting(share: Share): void {
    const step = this.createStep();
    let isOver = false;
    const leave = (goOn?: () => Promise<void>) => {
      if (isOver) return;
      isOver = true;
      void goOn?.();
      this.services.navigation.goBack(1);
    };
    step.bind('done', ({ result }) => leave(() => this.#update(share, result)));
    step.bind('settled', () => leave());
    step.loadForShare(askPaymentView, share);
  }

  /** The case keeps the promo code and the response time. Without them the patient would pay another price than was shown. */
  async #update({ _id, requestData }: Share, result: CasePaymentResult): Promise<void> {
    const { dialogs, loadingTool, moduleService, owedPayments, requests } = this.services;
    const payment = this.prepare(result);
    const body = { ...result, shareId: _id, requestData: { ...requestData, urgent: result.urgent } };
    const update = async () => {
      const isOwed = await owedPayments.isOwed({ isWaitingCase: true, shareId: _id });
      if (isOwed) await requests.postJSON('updateCasePaid', body);
      return isOwed;
    };
    const updating = update();
    loadingTool.guardSlowRead(updating);
    const isReady = await updating.catch((error) => {
      void dialogs.showMessage(error);
      return false;
    });
    if (isReady && payment) {
      await payment.start(_id!);
      return;
    }
    payment?.cancel();
    await moduleService.getModuleByName('messages')?.refreshThreadView(_id!);
  }
}
