import { WhiteLabelEventEmitter } from '../hooks/white-label-events';
import { openSection } from '../navigation/open-section';
import type { ShellServices } from '../services';
import { ownedKeys } from '../storage/keys';
import { isTapped, type PushPayload } from './payloads';

/** Queue of notifications, which wait while the application is starting or in the background. */
export class PayloadQueue {
  readonly waiting: PushPayload[] = [];
  #isOpening = false;

  constructor(
    private readonly services: Pick<
      ShellServices,
      | 'appState'
      | 'dialogs'
      | 'moduleService'
      | 'navigation'
      | 'payloadTypes'
      | 'reports'
      | 'sectionService'
      | 'storageService'
      | 'viewService'
    >,
  ) {}

  add(payload: PushPayload): void {
    this.waiting.push(payload);
    this.keepTapped(payload);
    void this.deliver();
  }

  /** Stores a notification that was tapped, so that it isn't lost if the user has to sign in first, on another page. */
  keepTapped(payload: PushPayload): void {
    if (isTapped(payload)) this.#tapped.write(payload);
  }

  /** Delivers the waiting notifications. While a tapped notification opens its section, the following ones wait. */
  async deliver(): Promise<void> {
    if (this.services.appState.isRunning) this.#recall();
    while (this.services.appState.isRunning && !this.#isOpening && this.waiting.length) {
      const payload = this.waiting.shift()!;
      if (isTapped(payload)) {
        this.#isOpening = true;
        await this.#open(payload).catch((error) => void this.services.dialogs.showMessage(error));
        this.#isOpening = false;
      } else this.#process(payload);
    }
  }

  #recall(): void {
    const tapped = this.#tapped.take();
    if (tapped && !this.waiting.some(isTapped)) this.waiting.unshift(tapped);
  }

  get #tapped() {
    return this.services.storageService.own(ownedKeys.tappedNotification);
  }

  #process(payload: PushPayload): void {
    void this.#run(() => this.services.payloadTypes.get(payload.type)?.process?.(payload));
    if (payload._isWhiteNotification)
      void this.#run(() => WhiteLabelEventEmitter.Get().trigger('app.whiteNotification', { payload }));
  }

  async #open(payload: PushPayload): Promise<void> {
    const handler = this.services.payloadTypes.get(payload.type);
    const goOn = () => handler?.onTap?.(payload);
    if (handler?.section && !handler.isShown?.(payload)) await openSection(this.services, handler.section, goOn);
    else await goOn();
  }

  /** Runs a handler. If it fails, the error is reported, and the queue goes on. */
  async #run(work: () => void | Promise<void>): Promise<void> {
    try {
      await work();
    } catch (error) {
      this.services.reports.trackError(error);
    }
  }
}
