import { config } from '../../../config';
import { texts } from '../../../localization';
import type { PushConnection, PushNotice, PushOptions } from '../../../platform/native-shell';
import type { ShellServices } from '../../services';
import { stored } from '../../storage/keys';
import type { Channel } from '../channel';
import type { PushPayload } from '../payloads';

const PLATFORMS = { ios: 1, android: 2 };

/** Connects to the phone's push notifications. The first time, the phone asks the user for permission. */
export async function hearNotices(
  {
    nativeShell,
    reports,
  }: Pick<ShellServices, 'nativeShell'> & { reports: Pick<ShellServices['reports'], 'trackError'> },
  receive: (payload: PushPayload) => void,
): Promise<PushConnection | undefined> {
  const { system = 'ios' } = nativeShell.device;
  if (system === 'android')
    await nativeShell.createPushChannel({
      id: 'PushPluginChannel',
      description: 'Vemora Notifications',
      importance: 5,
      visibility: 1,
    });
  const connection = nativeShell.connectPush(pushOptions());
  connection?.on('notification', (notice) => receive(payloadOf(notice)));
  connection?.on('acceptCall', (notice) => receive({ ...payloadOf(notice), acceptVideoCall: true }));
  connection?.on('error', ({ message }) =>
    reports.trackError(`Error on ${system} push notifications: ${message ?? 'unknown'}`),
  );
  return connection;
}

/** Push notifications of the phone's application. */
export class PhonePush implements Channel {
  #connection?: PushConnection;
  /** latest number for the application's icon; if it was set too early, it is shown once there is a `#connection` */
  #badge?: number;
  #registration = Promise.resolve();

  constructor(
    private readonly services: Pick<ShellServices, 'nativeShell' | 'page' | 'reports' | 'requests' | 'site'>,
    private readonly receive: (payload: PushPayload) => void,
  ) {}

  isOffered(): boolean {
    return this.services.page.isNativeShell;
  }

  async connect(): Promise<void> {
    const connection = await hearNotices(this.services, this.receive);
    if (!connection) return;
    connection.on('registration', ({ registrationId }) => this.register(registrationId));
    this.#connection = connection;
    if (this.#badge !== undefined) this.setBadge(this.#badge);
  }

  /** Unregisters the device. Rejects if the service can't be reached, because the device would then still show this
   *  user's notifications to the next user. */
  async disconnect(): Promise<void> {
    const { requests, site } = this.services;
    // Waits for a registration that is still being sent. It would otherwise register the device again after the
    // sign-out.
    await this.#registration;
    const token = stored.deviceToken.read();
    if (token)
      await requests.ajax(`${site.apiRoot}device/${encodeURIComponent(token)}`, { method: 'DELETE', reply: 'text' });
    stored.deviceToken.remove();
    this.setBadge(0);
  }

  /** Registers the device's token on the service, unless the service has it already. */
  register(token: string): Promise<void> {
    this.#registration = this.#registration.then(() => this.#register(token));
    return this.#registration;
  }

  async #register(token: string): Promise<void> {
    const oldDeviceToken = stored.deviceToken.read() ?? null;
    if (!token || token === oldDeviceToken) return;
    const { nativeShell, requests, site } = this.services;
    const devicePlatform = PLATFORMS[nativeShell.device.system ?? 'ios'];
    const device = { oldDeviceToken, newDeviceToken: token, devicePlatform };
    try {
      await requests.ajax(`${site.apiRoot}device`, { method: 'POST', body: device, reply: 'text' });
      // Stores the token, because the sign-out needs it to unregister the phone.
      stored.deviceToken.write(token);
    } catch (error) {
      // The token is registered at the next start of the application, because the phone reports it again then.
      console.log(`The device could not be registered: ${error}`);
    }
  }

  /** Shows a number on the application's icon. */
  setBadge(count: number): void {
    this.#badge = count;
    try {
      this.#connection?.setApplicationIconBadgeNumber(
        () => {},
        () => {},
        count,
      );
    } catch (error) {
      this.services.reports.trackError(`Error setBadge: ${error}`);
    }
  }
}

/** Returns the data of a notification. If the user has pressed one of its buttons, the notification comes in a list. */
const payloadOf = (notice: PushNotice | [PushNotice]) =>
  (Array.isArray(notice) ? notice[0] : notice).additionalData as PushPayload;

function pushOptions(): PushOptions {
  const answer = (callback: string, title: string, isAccepting: boolean) => ({
    callback,
    title,
    foreground: isAccepting,
    destructive: !isAccepting,
  });
  const videoCall = {
    yes: answer('acceptCall', texts.acceptVideoCall, true),
    no: answer('dismissCall', texts.dismissVideoCall, false),
  };
  return {
    android: { icon: 'notification', iconColor: config.clientConfig.uiSettings.color1 },
    ios: { alert: true, badge: true, sound: true, categories: { videoCall } },
  };
}
