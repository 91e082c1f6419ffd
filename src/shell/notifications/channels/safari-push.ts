/*
 * Links the page to Safari's own website push: it reads the browser's permission, asks for it
 * while it is undecided, and tells the service to switch a device token on or off. `connect`
 * passes the current permission to `#handle`, and `#ask` passes the browser's answer back to the
 * same method, so each case is treated in one place. When Safari push is refused,
 * `pageNotifications` takes over, and when it is granted, they are disconnected.
 */
import { config } from '../../../config';
import { texts } from '../../../localization';
import type { ShellServices } from '../../services';
import { stored } from '../../storage/keys';
import type { Channel } from '../channel';
import { askAfterStart } from './ask-after-start';
import type { PageNotifications } from './page-notifications';

interface Permission {
  permission: 'default' | 'granted' | 'denied';
  deviceToken?: string | null;
}

interface PushNotification {
  permission(pushId: string): Permission;
  requestPermission(service: string, pushId: string, user: object, answered: (answer: Permission) => void): void;
}

const offered = () => (globalThis as { safari?: { pushNotification?: PushNotification } }).safari?.pushNotification;

/** Push notifications for websites that are registered with Apple. Safari shows them itself. */
export class SafariPush implements Channel {
  constructor(
    private readonly services: Pick<ShellServices, 'dialogs' | 'requests' | 'site' | 'user'>,
    private readonly pageNotifications: PageNotifications,
  ) {}

  isOffered(): boolean {
    return Boolean(config.safariPushId && offered());
  }

  connect(): Promise<void> {
    // Call this only after `isOffered` has returned true, because `offered()!` has no fallback.
    return this.#handle(offered()!.permission(config.safariPushId));
  }

  async disconnect(): Promise<void> {
    const token = stored.webDeviceToken.take();
    if (token) await this.#switch(token, false);
  }

  async #handle({ permission, deviceToken }: Permission): Promise<void> {
    if (permission === 'granted') {
      this.pageNotifications.disconnect();
      // A stored token means that the token was already sent, so later page starts with permission
      // `granted` send nothing.
      if (!deviceToken || stored.webDeviceToken.read()) return;
      stored.webDeviceToken.write(deviceToken);
      await this.#switch(deviceToken, true);
    } else if (permission === 'denied') {
      stored.webDeviceToken.remove();
      await this.pageNotifications.connect();
    } else if (!stored.webPushRequested.read()) {
      // Written before the question, so a user who leaves the page without answering isn't asked
      // again at the next start.
      stored.webPushRequested.write('true');
      const isWanted = await askAfterStart(this.services, texts.webSiteNotifications);
      await (isWanted ? this.#ask() : this.pageNotifications.connect());
    }
  }

  async #ask(): Promise<void> {
    const { site, user } = this.services;
    const answer = await new Promise<Permission>((resolve) =>
      offered()!.requestPermission(`${site.root}/safari-push`, config.safariPushId, { id: user.id }, resolve),
    );
    // This can't loop: if the answer is still `default`, `webPushRequested` is already set and
    // `#handle` does nothing.
    await this.#handle(answer);
  }

  #switch(token: string, enabled: boolean): Promise<unknown> {
    return this.services.requests.postJSON(`update-web-token/${encodeURIComponent(token)}`, { enabled });
  }
}
