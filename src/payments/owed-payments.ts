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
    // `shareService` belongs to the code for doctors, which may load later than the code for payments.
    await this.services.featureParts.ready('doctors');
    return this.#passes(await this.services.shareService.readShare(due.shareId), test);
  }

  /** Calls `close` if the payment is settled elsewhere. `choice`: view model of the screen that asks how to pay. */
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

  /** Closes the payment window if it is for a subscription that is paid by bank card, and the patient has meanwhile
   *  bought the same subscription elsewhere, for example on another device. */
  async onSubscribed(): Promise<void> {
    const asked = this.#asked;
    if (!asked?.due.otherOrderData?.subscriptionPriceId) return;
    const isOwed = await this.ask(asked.due).catch(() => true);
    if (!isOwed && asked === this.#asked) await this.#closeWindow();
  }

  /** Closes the payment window, because the payment is no longer owed. The window stays open if the patient has paid in
   *  it, so that they can see the confirmation. It also stays open if it already shows the result of the payment. */
  async #closeWindow(): Promise<void> {
    if (!this.#asked) return;
    const { due, end, window } = this.#asked;
    this.#asked = undefined;
    end();
    const isPaidThere = await this.#isPaid(window.orderId);
    if (isPaidThere || !window.isAsking) return;
    window.close();
    // If `isPaidThere` is false, the payment was made or cancelled somewhere else, so the patient is told that there is
    // nothing left to pay. If it is undefined, we don't know whether the patient has just paid in this window. The
    // message would then be confusing, so it isn't shown.
    if (isPaidThere === false) void this.services.dialogs.showMessage(settledText(due));
  }

  /** Resolves with whether the order is paid, or with undefined if `orderId` is missing or the request fails. */
  async #isPaid(orderId?: string): Promise<boolean | undefined> {
    if (!orderId) return;
    const { requests, site } = this.services;
    const address = `${site.root}/check-order?orderId=${encodeURIComponent(orderId)}` as const;
    const reply = await requests.ajax(address, { reply: 'text' }).catch(() => undefined);
    return reply === undefined ? undefined : reply === 'success';
  }

  #onSettled(due: Due, listener: () => void): () => void {
    const test = owedTest(due);
    // This check must come before `shareService` is used. A clinic's script can start a payment while that service
    // isn't loaded yet. For such a payment, `due` is empty, so the function returns here.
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
