import { texts } from '../../localization';
import { headerMenu } from '../header-menu';
import { endPauses } from '../helpers/backoff';
import { RequestError } from '../requests/request-error';
import type { ShellServices } from '../services';
import type { Channel } from './channel';
import { AppleWallet } from './channels/apple-wallet';
import { EventStream } from './channels/event-stream';
import { PageNotifications } from './channels/page-notifications';
import { PhonePush } from './channels/phone-push';
import { SafariPush } from './channels/safari-push';
import { WebPush } from './channels/web-push';
import type { PushPayload } from './payloads';

/** Chooses the channels through which the service reaches the user, and receives the events that arrive there. */
export class Notifications {
  readonly #stream: EventStream;
  readonly #phone: PhonePush;
  readonly #inPage = new PageNotifications();
  readonly #safari: SafariPush;
  /** Channels that reach the user when no page is open. A browser uses the first one that it supports. */
  readonly #push: Channel[];
  #isStopped = false;
  #isPushChosen = false;

  constructor(
    private readonly services: Pick<
      ShellServices,
      | 'appState'
      | 'dialogs'
      | 'links'
      | 'nativeShell'
      | 'page'
      | 'pageLife'
      | 'payloadQueue'
      | 'payloadTypes'
      | 'reports'
      | 'requests'
      | 'serviceHooks'
      | 'site'
      | 'user'
    >,
  ) {
    const receive = (payload: PushPayload) => this.receive(payload);
    this.#stream = new EventStream(services, receive);
    this.#phone = new PhonePush(services, receive);
    this.#safari = new SafariPush(services, this.#inPage);
    this.#push = [new AppleWallet(services), this.#safari, new WebPush(services, receive)];
  }

  // State and functions for clinics' scripts:
  get permissionsRequested(): boolean {
    return this.#isPushChosen;
  }

  get browserNotifications(): boolean {
    return this.#inPage.isOn;
  }

  get killed(): boolean {
    return this.#isStopped;
  }

  get evtSource(): EventSource | undefined {
    return this.#stream.source;
  }

  shouldRegisterForSse(): boolean {
    return this.#stream.isOffered();
  }

  createEventSource(): void {
    this.#stream.connect();
  }

  async requestLocalPermissions(isWithPush = false): Promise<void> {
    await this.#quietly(() => this.#inPage.connect());
    if (isWithPush && this.#inPage.isOn) await this.requestPushPermissions();
  }

  requestPushPermissions(): Promise<void> {
    return this.#quietly(() => this.#offeredPush()?.connect());
  }

  /** Connects the page to the service's event stream. After `stop(true)`, this needs `force`. */
  start(force = false): void {
    if (!this.#stream.isOffered() || (this.#isStopped && !force)) return;
    this.#isStopped = false;
    void this.choosePush();
    if (!this.#stream.source) this.#stream.connect();
  }

  /** Closes the event stream. Without `forGood`, a page that may show notifications keeps the stream open. */
  stop(forGood = false): void {
    if (this.#isStopped || (this.#inPage.isOn && !forGood)) return;
    this.#isStopped = forGood;
    this.#stream.disconnect();
  }

  /** Called when the phone's plugins are loaded. */
  onDeviceReady(): Promise<void> {
    return this.#quietly(() => this.#phone.connect());
  }

  /** Called when the phone has reported its push token. */
  registerDevice(token: string): Promise<void> {
    return this.#phone.register(token);
  }

  /** Ends this user's notifications on this device. Rejects if a phone couldn't be unregistered. */
  async signOut(): Promise<void> {
    if (this.#phone.isOffered()) return this.#phone.disconnect();
    this.stop(true);
    this.#inPage.disconnect();
    await this.#quietly(() => this.#offeredPush()?.disconnect());
  }

  /** Shows the number of unread messages on the application's icon and in the site's menu. */
  setBadge(count = 0): void {
    headerMenu()?.updateUnreadTags({ count }, 'messages');
    this.#phone.setBadge(count);
  }

  /** Handles an event of the service that has arrived through one of the channels. */
  receive(payload: PushPayload | undefined): void {
    if (!payload) return;
    const { payloadQueue, payloadTypes, serviceHooks } = this.services;
    // Keeps a tapped notification for the next sign-in, because the session has ended or is ending.
    if (this.#isStopped) return void payloadQueue.keepTapped(payload);
    endPauses();
    if (this.#inPage.isOn && document.hidden && payloadTypes.get(payload.type)?.isAnnounced?.(payload)) {
      const text = payload.appointmentReminder
        ? texts.newReminderWebNotificationAlert
        : texts.newMessageWebNotificationAlert;
      void this.#quietly(() => this.#inPage.show(text));
    }
    serviceHooks.processNotification(payload);
  }

  /** Chooses the channel for push notifications, once for each page. The browser or the page may ask the user for
   *  permission. */
  async choosePush(): Promise<void> {
    if (this.#isPushChosen) return;
    this.#isPushChosen = true;
    await this.#quietly(async () => {
      const push = this.#offeredPush();
      if (this.services.page.isDesktopApp && 'Notification' in globalThis) {
        // Doesn't ask for permission if `push` is `#safari`, because `push.connect` below asks for it.
        if (push === this.#safari) this.#inPage.isOn = Notification.permission === 'granted';
        else await this.#inPage.connect();
        if (push !== this.#safari && !this.#inPage.isOn) return;
      }
      await push?.connect();
    });
  }

  #offeredPush(): Channel | undefined {
    return this.#push.find((channel) => channel.isOffered());
  }

  /** Runs `work`, and shows no error to the user, because the application works without notifications. */
  async #quietly(work: () => unknown): Promise<void> {
    try {
      await work();
    } catch (error) {
      // These errors are expected: the user or the browser has refused, or a push service can't be reached.
      const isExpected = error instanceof RequestError || error instanceof DOMException;
      if (!isExpected) this.services.reports.trackError(error);
    }
  }
}
