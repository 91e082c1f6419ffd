import { texts } from '../../localization';
import { headerMenu } from '../header-menu';
import { endPauses } from '../helpers/growing-pause';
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

/** Chooses the ways on which the service reaches the user, and takes in what arrives on them. */
export class Notifications {
  readonly #stream: EventStream;
  readonly #phone: PhonePush;
  readonly #inPage = new PageNotifications();
  readonly #safari: SafariPush;
  /** What reaches the user without an open page. A browser gets the first that it has. */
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

  // What scripts ask about the state and do by themselves.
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

  /** The page is in front: listens to the service. After `stop(true)` only a forced start does. In the phone's
   *  application nothing happens: it has its own push. */
  start(force = false): void {
    if (!this.#stream.isOffered() || (this.#isStopped && !force)) return;
    this.#isStopped = false;
    void this.choosePush();
    if (!this.#stream.source) this.#stream.connect();
  }

  /** The page is hidden. It goes on listening if it may tell the user, unless it stops for good. */
  stop(forGood = false): void {
    if (this.#isStopped || (this.#inPage.isOn && !forGood)) return;
    this.#isStopped = forGood;
    this.#stream.disconnect();
  }

  /** The phone's plugins are there. */
  onDeviceReady(): Promise<void> {
    return this.#quietly(() => this.#phone.connect());
  }

  /** The phone has told the token by which it is reached. */
  registerDevice(token: string): Promise<void> {
    return this.#phone.register(token);
  }

  /** Nothing for this user may arrive here any more. Rejects when the phone is still registered for them. */
  async signOut(): Promise<void> {
    if (this.#phone.isOffered()) return this.#phone.disconnect();
    this.stop(true);
    this.#inPage.disconnect();
    await this.#quietly(() => this.#offeredPush()?.disconnect());
  }

  /** number of unread messages, on the application's icon and in the site's menu */
  setBadge(count = 0): void {
    headerMenu()?.updateUnreadTags({ count }, 'messages');
    this.#phone.setBadge(count);
  }

  /** Takes in what a channel has brought. */
  receive(payload: PushPayload | undefined): void {
    if (!payload) return;
    const { payloadQueue, payloadTypes, serviceHooks } = this.services;
    // The page shows nothing until its user is back.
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

  /** Once for a page; the browser or the page may ask the user. */
  async choosePush(): Promise<void> {
    if (this.#isPushChosen) return;
    this.#isPushChosen = true;
    await this.#quietly(async () => {
      const push = this.#offeredPush();
      if (this.services.page.isDesktopApp && 'Notification' in globalThis) {
        // Safari puts one question for both.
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

  /** The application works without notifications: the user isn't told of a failure. */
  async #quietly(work: () => unknown): Promise<void> {
    try {
      await work();
    } catch (error) {
      // The user or the browser has refused, or a push service can't be reached.
      const isExpected = error instanceof RequestError || error instanceof DOMException;
      if (!isExpected) this.services.reports.trackError(error);
    }
  }
}
