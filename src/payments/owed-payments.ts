import type { StoredShare } from '../doctors';
import { texts } from '../localization';
import type { Services } from '../shell/services';
import { type Due, owedTest } from './rules/still-owed';

declare module '../shell/services' {
  interface Services {
    owedPayments: OwedPayments;
  }
}

type Needs = Pick<
  Services,
  'dialogs' | 'doctorService' | 'featureParts' | 'shareService' | 'subscriptionsService' | 'viewService'
>;
type Test = NonNullable<ReturnType<typeof owedTest>>;

/** What somebody is about to pay may be paid or declined by then: on another device, in another window, or by a bank that
 *  took its time. */
export class OwedPayments {
  constructor(private readonly services: Needs) {}

  /** Asks the service, and says so when nothing is left to pay. Rejects when nobody knows. */
  async isOwed(due: Due): Promise<boolean> {
    const isOwed = await this.ask(due);
    const isSubscription = due.otherOrderData?.subscriptionPriceId;
    if (!isOwed) void this.services.dialogs.showMessage(isSubscription ? texts.alreadySubscribed : texts.nothingToPay);
    return isOwed;
  }

  /** For the choice how to pay: once it is in front and the news arrives that nothing is left to pay, the patient reads
   *  that and `close` runs. Answers the function that ends it. */
  follow(due: Due, choice: object, close: () => void): () => void {
    const { dialogs, shareService, viewService } = this.services;
    const test = owedTest(due);
    if (!test) return () => {};
    const end = shareService.bind('sharesRead', ({ shares }) => {
      const share = shares.find(({ _id }) => _id === due.shareId);
      if (!share || viewService.getCurrentViewModel() !== choice || this.#passes(share, test)) return;
      end();
      void dialogs.showMessage(texts.nothingToPay);
      close();
    });
    return end;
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

  #passes(share: StoredShare, test: Test): boolean {
    const doctor = this.services.doctorService.prepareDoctorDetails(share);
    return !doctor || test(doctor);
  }
}
