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

type Named<Module> = { [Name in keyof Module]: Name extends ThreadPartName ? ThreadExtension : 'is missing in ORDER' };

/** What features bring to conversations, by the name of their part on the view model. Their code comes with the first
 *  conversation that is opened. */
export class ThreadExtensions {
  /** in their order, once they are there */
  loaded?: [ThreadPartName, ThreadExtension][];
  /** The same without their names. All conversations share it, with what was found out about it. */
  list: ThreadExtension[] = [];
  readonly #loads: (() => Promise<object>)[] = [];
  #loading?: Promise<[ThreadPartName, ThreadExtension][]>;

  /** `load` fetches a module with all that the feature brings, each by the name of its part. */
  add<Module extends Named<Module>>(load: () => Promise<Module>): void {
    this.#loads.push(load);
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
    const modules = await Promise.all(this.#loads.map((load) => load()));
    const all: Partial<Record<ThreadPartName, ThreadExtension>> = Object.assign({}, ...modules);
    this.loaded = ORDER.flatMap((name) => (all[name] ? [[name, all[name]]] : []));
    this.list = markRaw(this.loaded.map(([, extension]) => extension));
    return this.loaded;
  }
}
