import type { ThreadExtension } from './model/thread-part';

declare module '../shell/services' {
  interface Services {
    threadExtensions: ThreadExtensions;
  }
}

/** Each part adds to what the ones before it have decided. */
const ORDER = [
  'threadAttachImage',
  'videoCallReceiver',
  'voiceMessages',
  'conclusions',
  'ratingService',
  'rejectPaymentFeedback',
  'awayModeService',
  'paymentService',
  'prepaymentService',
  'subscriptionService',
  'assistantService',
  'medicalFormService',
  'appointmentService',
  'waitingRoomService',
  'subViews',
  'campaigns',
  'videoRequests',
  'prescriptions',
  'patientReferralService',
  'customRequests',
  'suggestNotify',
  'groupChats',
  'coordinators',
  'ownCases',
  'apps',
  'paidNotices',
] as const;

export type ThreadPartName = (typeof ORDER)[number];

export type LoadExtension = () => Promise<ThreadExtension>;

/** What features bring to conversations, by the name of their part on the view model. Their code comes with the first
 *  conversation that is opened. */
export class ThreadExtensions {
  readonly #loads = new Map<ThreadPartName, LoadExtension>();
  #loaded?: Promise<[ThreadPartName, ThreadExtension][]>;

  add(name: ThreadPartName, load: LoadExtension): void {
    this.#loads.set(name, load);
  }

  /** In their order. After a failure the next caller tries again. */
  load(): Promise<[ThreadPartName, ThreadExtension][]> {
    this.#loaded ??= Promise.all(
      ORDER.filter((name) => this.#loads.has(name)).map(
        async (name): Promise<[ThreadPartName, ThreadExtension]> => [name, await this.#loads.get(name)!()],
      ),
    );
    this.#loaded.catch(() => {
      this.#loaded = undefined;
    });
    return this.#loaded;
  }
}
