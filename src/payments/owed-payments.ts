import type { StoredShare } from '../doctors';
import { texts } from '../localization';
import type { Services } from '../shell/services';
import { type Due, owedTest } from './rules/still-owed';
import type { PaymentWindow } from './windows/payment-window';

declare module '../shell/services' {
  interface Services {
    owedPayments: OwedPayments;
  }
}

type Needs = Pick<
  Services,
  | 'dialogs'
  | 'doctorService'
  | 'featureParts'
  | 'requests'
  | 'shareService'
  | 'site'
  | 'subscriptionsService'
  | 'viewService'
>;
type Test = NonNullable<ReturnType<typeof owedTest>>;

const settledText = ({ otherOrderData }: Due): string =>
  otherOrderData?.subscriptionPriceId ? texts.alreadySubscribed : texts.nothingToPay;

/** Checks whether a payment is still owed. It may have been made or declined in the meantime: on another
 *  device, in another window, or by a slow bank. */
export class OwedPayments {
  /** The payment window that was opened last, and its payment. `end` stops watching whether this payment is settled. */
  #asked?: { due: Due; window: PaymentWindow; end: () => void };

  constructor(private readonly services: Needs) {}

  /** Asks the service whether the payment is still owed. If not, a message says so.
   *  Rejects if the service can't be reached. */
  async isOwed(due: Due): Promise<boolean> {
    const isOwed = await this.ask(due);
    if (!isOwed) void this.services.dialogs.showMessage(settledText(due));
    return isOwed;
  }

  /** Resolves with whether the payment is still owed. Shows no message to the patient. */
  async ask(due: Due): Promise<boolean> {
    const { subscriptionPriceId } = due.otherOrderData ?? {};
    if (subscriptionPriceId) return !(await this.services.subscriptionsService.isSubscribed(subscriptionPriceId));
    const test = owedTest(due);
    if (!test || !due.shareId) return true;
    // Waits for the code for doctors, which may load later than the code for payments.
    await this.services.featureParts.ready('doctors');
    return this.#passes(await this.services.shareService.readShare(due.shareId), test);
  }

  /** Watches whether the payment is settled elsewhere while the patient chooses a payment method. `choice`: view model
   *  of the screen with the payment methods. If this screen is in front when the payment is settled, a message appears
   *  and `close` is called. Returns a function that stops watching. */
  follow(due: Due, choice: object, close: () => void): () => void {
    const { dialogs, viewService } = this.services;
    const end = this.#onSettled(due, () => {
      if (viewService.getCurrentViewModel() !== choice) return;
      end();
      void dialogs.showMessage(texts.nothingToPay);
      close();
    });
    return end;
  }

  /** Closes the payment window if the payment is settled elsewhere, because the
   *  provider would accept the money again. */
  followWindow(due: Due, window: PaymentWindow): void {
    this.#asked?.end();
    this.#asked = { due, window, end: this.#onSettled(due, () => void this.#closeWindow()) };
  }

  /** Closes the payment window of a card subscription once the subscription has begun. A card subscription belongs to
   *  no conversation, so `followWindow` can't notice this. A notification from the service calls this function
   *  instead. */
  async onSubscribed(): Promise<void> {
    const asked = this.#asked;
    if (!asked?.due.otherOrderData?.subscriptionPriceId) return;
    const isOwed = await this.ask(asked.due).catch(() => true);
    if (!isOwed && asked === this.#asked) await this.#closeWindow();
  }

  /** Closes the payment window. If the patient has paid there, the window stays open, because the provider's page leads
   *  to the result. */
  async #closeWindow(): Promise<void> {
    if (!this.#asked) return;
    const { due, end, window } = this.#asked;
    this.#asked = undefined;
    end();
    const isPaidThere = await this.#isPaid(window.orderId);
    if (isPaidThere || !window.isAsking) return;
    window.close();
    // A patient who may have paid in this window must not read that there was nothing to pay.
    if (isPaidThere === false) void this.services.dialogs.showMessage(settledText(due));
  }

  /** Resolves with whether an order is paid, or with undefined if the service can't tell. */
  async #isPaid(orderId?: string): Promise<boolean | undefined> {
    if (!orderId) return;
    const { requests, site } = this.services;
    const address = `${site.root}/check-order?orderId=${encodeURIComponent(orderId)}` as const;
    const reply = await requests.ajax(address, { reply: 'text' }).catch(() => undefined);
    return reply === undefined ? undefined : reply === 'success';
  }

  #onSettled(due: Due, listener: () => void): () => void {
    const test = owedTest(due);
    // Some payments aren't watched, for example those that a clinic's script starts: their `due` is empty, and they may
    // begin before `shareService` is loaded.
    if (!test || !due.shareId) return () => {};
    return this.services.shareService.bind('sharesRead', ({ shares }) => {
      const share = shares.find(({ _id }) => _id === due.shareId);
      if (share && !this.#passes(share, test)) listener();
    });
  }

  #passes(share: StoredShare, test: Test): boolean {
    const doctor = this.services.doctorService.prepareDoctorDetails(share);
    return !doctor || test(doctor);
  }
}
