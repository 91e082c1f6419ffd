import { markRaw } from 'vue';
import type { ThreadExtension } from './model/thread-part';

declare module '../shell/services' {
  interface Services {
    threadExtensions: ThreadExtensions;
  }
}

/** Order in which the parts are called. Each part can rely on the results of the ones before it. */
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

/** Registry of everything that features add to conversations. */
export class ThreadExtensions {
  /** Extensions with the names of their parts, in the right order. Undefined until they are loaded. */
  loaded?: [ThreadPartName, ThreadExtension][];
  /** Extensions without the names. All conversations share this array, because `card-kind.ts` uses it as the key of a
   *  cache. */
  list: ThreadExtension[] = [];
  readonly #loads: (() => Promise<object>)[] = [];
  #loading?: Promise<[ThreadPartName, ThreadExtension][]>;

  /** Registers a feature. `load` imports a module that exports extensions. The name of each export must be in
   *  `ThreadPartName`. */
  add<Module extends Named<Module>>(load: () => Promise<Module>): void {
    this.#loads.push(load);
  }

  /** Loads all extensions. After a failure, the next call tries again. */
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
