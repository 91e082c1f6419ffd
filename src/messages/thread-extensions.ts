import { markRaw } from 'vue';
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
  /** in their order, once they are there */
  loaded?: [ThreadPartName, ThreadExtension][];
  /** The same without their names. All conversations share it, with what was found out about it. */
  list: ThreadExtension[] = [];
  readonly #loads = new Map<ThreadPartName, LoadExtension>();
  #loading?: Promise<[ThreadPartName, ThreadExtension][]>;

  add(name: ThreadPartName, load: LoadExtension): void {
    this.#loads.set(name, load);
  }

  /** After a failure the next caller tries again. */
  load(): Promise<[ThreadPartName, ThreadExtension][]> {
    this.#loading ??= this.#load();
    this.#loading.catch(() => {
      this.#loading = undefined;
    });
    return this.#loading;
  }

  async #load(): Promise<[ThreadPartName, ThreadExtension][]> {
    this.loaded = await Promise.all(
      ORDER.filter((name) => this.#loads.has(name)).map(
        async (name): Promise<[ThreadPartName, ThreadExtension]> => [name, await this.#loads.get(name)!()],
      ),
    );
    this.list = markRaw(this.loaded.map(([, extension]) => extension));
    return this.loaded;
  }
}
