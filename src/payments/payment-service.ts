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

/** Every payment of the patient leaves the application here. */
export class PaymentService {
  /** conversations that don't know yet how their payment went */
  readonly #settling = new Set<string | undefined>();

  constructor(private readonly services: Services) {}

  /** Pays for a conversation. Without a provider the patient chooses one. */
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
    // A second press has opened it already.
    if (viewService.getCurrentViewId() === payConsultationView.viewId) return;
    const choice = new PayConsultationViewModel(this.services);
    choice.initView(thread.otherParticipant, payment);
    choice.bind('pay', (chosen) => {
      // A second press would pay twice.
      choice.loading = true;
      void start(chosen.provider, chosen.params);
      viewService.leave(choice);
    });
    choice.bind('settled', () => viewService.leave(choice));
    viewService.navigateToView(payConsultationView, choice);
  }

  /** Opens the window of a payment. Whoever has something to ask the service first calls it in the press itself, and hands
   *  the window to `startPayment`. Payments without a provider's page need none. */
  preparePaymentWindow(provider?: PaymentProviderId): PaymentWindow | undefined {
    return roadOf(provider)?.kind === 'internal' ? undefined : new PaymentWindow(this.services);
  }

  /** Says itself what goes wrong. Resolves when the provider has its turn, or the service has settled the payment. `due` is
   *  what the patient must still owe for it; an empty one asks nobody. */
  async startPayment(
    provider: PaymentProviderId | undefined,
    order: PaymentOrder,
    prepared?: PaymentWindow,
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

  /** The ways that this patient may pay a doctor who works in a country. */
  getAllowedProviders(location: string): AllowedProviders {
    return getAllowedProviders(location, this.services.user.customData);
  }

  /** Nothing goes out before the service has said that it is still wanted. */
  async #isOwed(due: Due): Promise<boolean> {
    const { dialogs, loadingTool, owedPayments } = this.services;
    const asking = owedPayments.isOwed(due);
    loadingTool.guardSlowRead(asking);
    try {
      if (await asking) return true;
      // What the patient sees is old.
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

  /** A second press would use a second voucher, so it does nothing until the conversation was read again. */
  async #settle(road: Extract<Road, { kind: 'internal' }>, order: PaymentOrder, due: Due): Promise<void> {
    const { shareId } = order;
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
      // What was to pay may be used up elsewhere. Then the conversation offers another way.
      if (isRefused(error)) await readVoucher();
    }
    // Without a connection it takes until there is one, which is no reason to cover the page.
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

/** The address comes as a plain text, as a JSON text, or in parts. */
function addressIn(reply: string, { addressOf }: Extract<Road, { kind: 'page' }>): string {
  const isJson = /^\s*["{]/.test(reply);
  const value = isJson ? JSON.parse(reply) : reply.trim();
  return addressOf ? addressOf(value as never) : String(value);
}
