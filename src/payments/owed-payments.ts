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

/** What somebody is about to pay may be paid or declined by then: on another device, in another window, or by a bank that
 *  took its time. */
export class OwedPayments {
  /** the last window that asked for money, and what ends the wait for news of it */
  #asked?: { due: Due; window: PaymentWindow; end: () => void };

  constructor(private readonly services: Needs) {}

  /** Asks the service, and says so when nothing is left to pay. Rejects when nobody knows. */
  async isOwed(due: Due): Promise<boolean> {
    const isOwed = await this.ask(due);
    if (!isOwed) void this.services.dialogs.showMessage(settledText(due));
    return isOwed;
  }

  /** The same without a word to the patient. */
  async ask(due: Due): Promise<boolean> {
    const { featureParts, shareService, subscriptionsService } = this.services;
    const { subscriptionPriceId } = due.otherOrderData ?? {};
    if (subscriptionPriceId) return !(await subscriptionsService.isSubscribed(subscriptionPriceId));
    const test = owedTest(due);
    if (!test || !due.shareId) return true;
    // Payments are there before doctors are.
    await featureParts.ready('doctors');
    return this.#passes(await shareService.readShare(due.shareId), test);
  }

  /** For the choice how to pay: once it is in front and the news arrives that nothing is left to pay, the patient reads
   *  that and `close` runs. Answers the function that ends it. */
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

  /** For the provider's page, which would take the money once more. */
  followWindow(due: Due, window: PaymentWindow): void {
    this.#asked?.end();
    this.#asked = { due, window, end: this.#onSettled(due, () => void this.#closeWindow()) };
  }

  /** A card subscription has begun. It belongs to no conversation that would tell. */
  async onSubscribed(): Promise<void> {
    const asked = this.#asked;
    if (!asked?.due.otherOrderData?.subscriptionPriceId) return;
    const isOwed = await this.ask(asked.due).catch(() => true);
    if (!isOwed && asked === this.#asked) await this.#closeWindow();
  }

  /** Whoever has paid there is led to the result, however long that takes. */
  async #closeWindow(): Promise<void> {
    if (!this.#asked) return;
    const { due, end, window } = this.#asked;
    this.#asked = undefined;
    end();
    const isPaidThere = await this.#isPaid(window.orderId);
    if (isPaidThere || !window.isAsking) return;
    window.close();
    // Who may have paid there must not read that there was nothing to pay.
    if (isPaidThere === false) void this.services.dialogs.showMessage(settledText(due));
  }

  /** Nothing when nobody knows. */
  async #isPaid(orderId?: string): Promise<boolean | undefined> {
    if (!orderId) return;
    const { requests, site } = this.services;
    const address = `${site.root}/check-order?orderId=${encodeURIComponent(orderId)}` as const;
    const reply = await requests.ajax(address, { reply: 'text' }).catch(() => undefined);
    return reply === undefined ? undefined : reply === 'success';
  }

  #onSettled(due: Due, listener: () => void): () => void {
    const test = owedTest(due);
    // A script may ask for a payment of its own before doctors are there.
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
