import { texts } from '../localization';
import type { ThreadRecord } from '../messages';
import { isRefused } from '../shell/requests/request-error';
import type { Services } from '../shell/services';
import { PayConsultationViewModel } from './choice/pay-consultation-view-model';
import { payConsultationView } from './choice/views';
import type { PaymentDescription, PaymentOrder, PaymentProviderId } from './model/payment-order';
import { type AllowedProviders, getAllowedProviders } from './providers/allowed-providers';
import { type Road, roadOf } from './providers/roads';
import type { Due } from './rules/still-owed';
import { PaymentWindow } from './windows/payment-window';

declare module '../shell/services' {
  interface Services {
    paymentService: PaymentService;
  }
}

type StartPayment = (provider: PaymentProviderId | undefined, order: PaymentOrder) => Promise<void>;

/** Starts every payment of the patient. */
export class PaymentService {
  /** `shareId` of each order that is being paid without a payment page, for example by voucher. */
  readonly #settling = new Set<string | undefined>();

  constructor(private readonly services: Services) {}

  /** Starts a payment for a conversation. Without `provider`, the patient first chooses one. */
  async navigateToPaymentScreen(
    thread: Pick<ThreadRecord, 'otherParticipant' | 'shareId'>,
    payment: PaymentDescription,
    provider?: PaymentProviderId | '',
    start: StartPayment = (...chosen) => this.startPayment(...chosen),
  ): Promise<void> {
    if (provider) {
      await start(provider, { ...payment, shareId: thread.shareId });
      return;
    }
    const { viewService } = this.services;
    // A second press must not open the view again.
    if (viewService.getCurrentViewId() === payConsultationView.viewId) return;
    const choice = new PayConsultationViewModel(this.services);
    choice.initView(thread.otherParticipant, payment);
    choice.bind('pay', (chosen) => {
      // Keeps a second press from paying twice.
      choice.loading = true;
      void start(chosen.provider, chosen.params);
      viewService.leave(choice);
    });
    choice.bind('settled', () => viewService.leave(choice));
    viewService.navigateToView(payConsultationView, choice);
  }

  /** Opens the payment window. Browsers allow that only directly after a press, so call this before any request. */
  preparePaymentWindow(provider?: PaymentProviderId): PaymentWindow | undefined {
    return roadOf(provider)?.kind === 'internal' ? undefined : new PaymentWindow(this.services);
  }

  /** Starts a payment if it is still owed. Shows errors to the patient. */
  async startPayment(
    provider: PaymentProviderId | undefined,
    order: PaymentOrder,
    prepared?: PaymentWindow,
    /** `{}` skips the check whether the payment is still owed. */
    due: Due = order,
  ): Promise<void> {
    const road = roadOf(provider);
    if (!road) {
      prepared?.close();
      return;
    }
    order.language = texts._language;
    order.description ||= order.name || texts.doctorConsultation;
    if (road.kind === 'internal') {
      await this.#settle(road, order, due);
      return;
    }
    const window = prepared ?? new PaymentWindow(this.services);
    if (!(await this.#isOwed(due))) {
      window.close();
      return;
    }
    const { boricaPayments, owedPayments } = this.services;
    owedPayments.followWindow(due, window);
    if (road.kind === 'bank') await boricaPayments.openPaymentWindow(order, window);
    else await this.#openPage(road, order, window);
  }

  /** Returns the payment methods that this patient can use. `location`: code of the doctor's country, or of the
   *  patient's own country if the payment is for a case. */
  getAllowedProviders(location: string): AllowedProviders {
    return getAllowedProviders(location, this.services.user.customData);
  }

  /** Resolves with true if the payment is still owed. Only then may the order be sent. */
  async #isOwed(due: Due): Promise<boolean> {
    const { dialogs, loadingTool, owedPayments } = this.services;
    const asking = owedPayments.isOwed(due);
    loadingTool.guardSlowRead(asking);
    try {
      if (await asking) return true;
      // The screen shows outdated data, so it is reloaded.
      if (due.shareId) void this.#readAgain(due.shareId);
      else this.services.subscriptionViewModel.comeBack();
      return false;
    } catch (error) {
      void dialogs.showMessage(error);
      return false;
    }
  }

  async #openPage(road: Extract<Road, { kind: 'page' }>, order: PaymentOrder, window: PaymentWindow): Promise<void> {
    const { dialogs, loadingTool, reports, requests } = this.services;
    loadingTool.showLoading();
    try {
      Object.assign(order, road.orderFields);
      const reply = await requests.postJSON<string>(road.endpoint, order, { reply: 'text' });
      window.open(addressIn(reply, road));
    } catch (error) {
      reports.trackError(error);
      window.close();
      void dialogs.showMessage(error);
    } finally {
      loadingTool.hideLoading();
    }
  }

  /** Pays without a payment page, for example by voucher. */
  async #settle(road: Extract<Road, { kind: 'internal' }>, order: PaymentOrder, due: Due): Promise<void> {
    const { shareId } = order;
    // A second press would use up another consultation of the voucher.
    if (this.#settling.has(shareId)) return;
    this.#settling.add(shareId);
    if (!(await this.#isOwed(due))) {
      this.#settling.delete(shareId);
      return;
    }
    const { dialogs, loadingTool, owedPayments, recordSender, reports, voucherService } = this.services;
    const readVoucher = () => voucherService.takeNewest().catch((problem) => reports.trackError(problem));
    const { id, paymentPurpose, purpose } = order;
    const details = order.otherOrderData ?? order.paymentOtherOrderData;
    const payment = recordSender.send({
      what: ['payment', shareId, id, paymentPurpose ?? purpose, details?.payForApt],
      fixed: details,
      before: () => {},
      send: () => road.pay(order, this.services),
      find: async () => ((await owedPayments.ask(due)) ? undefined : { voucher: await readVoucher() }),
    });
    loadingTool.guardSlowRead(payment);
    try {
      await payment;
    } catch (error) {
      void dialogs.showMessage(error);
      // Reloads the voucher, because it may have been used up on another device. The conversation, which is reloaded
      // below, then offers another payment method.
      if (isRefused(error)) await readVoucher();
    }
    // Not awaited: without a connection, waiting for the conversation would block the page until the device is online
    // again.
    void this.#readAgain(shareId);
  }

  async #readAgain(shareId?: string): Promise<void> {
    const { moduleService, reports } = this.services;
    try {
      if (shareId) await moduleService.getModuleByName('messages')?.refreshThreadView(shareId);
    } catch (error) {
      reports.trackError(error);
    } finally {
      this.#settling.delete(shareId);
    }
  }
}

/** Returns the address of the payment page. For some providers, the reply is plain text, for others JSON. */
function addressIn(reply: string, { addressOf }: Extract<Road, { kind: 'page' }>): string {
  const isJson = /^\s*["{]/.test(reply);
  const value = isJson ? JSON.parse(reply) : reply.trim();
  return addressOf ? addressOf(value as never) : String(value);
}
