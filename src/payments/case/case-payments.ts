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
    let isPaid = false;
    step.bind('done', ({ result }) => {
      if (isPaid) return;
      isPaid = true;
      void this.#update(share, result);
    });
    step.loadForShare(askPaymentView, share);
  }

  async #update({ _id, requestData }: Share, result: CasePaymentResult): Promise<void> {
    const { dialogs, loadingTool, moduleService, navigation, reports, requests, user } = this.services;
    const payment = this.prepare(result);
    navigation.goBack(1);
    const body = { ...result, shareId: _id, requestData: { ...requestData, urgent: result.urgent } };
    const update = requests.postJSON('updateCasePaid', body);
    loadingTool.guardSlowRead(update);
    try {
      await update;
    } catch (error) {
      reports.trackError(`_updateCasePayment for ${user.id}, share ${_id}: ${error}`);
      // Nothing else would follow the press. A payment goes on without it.
      if (!payment) void dialogs.showMessage(error);
    }
    try {
      if (payment) await payment.start(_id!);
      else await moduleService.getModuleByName('messages')?.refreshThreadView(_id!);
    } catch (error) {
      void dialogs.showMessage(error);
    }
  }
}
