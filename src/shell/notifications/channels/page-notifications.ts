import { config } from '../../../config';
import type { Channel } from '../channel';

/** Notifications that an open page shows while it is hidden. */
export class PageNotifications implements Channel {
  isOn = false;
  #waiting = new AbortController();

  isOffered(): boolean {
    return 'Notification' in globalThis && Notification.permission !== 'denied';
  }

  /** Asks for permission to show notifications. Some browsers allow this question only during a press. */
  async connect(): Promise<void> {
    if (!this.isOffered()) return;
    const mayAsk = Notification.permission !== 'default' || navigator.userActivation?.isActive;
    this.isOn = (await (mayAsk ? Notification.requestPermission() : this.#askDuringPress())) === 'granted';
  }

  disconnect(): void {
    this.isOn = false;
    this.#waiting.abort();
  }

  show(text: string): void {
    const notification = new Notification(text, { icon: config.webNotficationIcon });
    notification.onclick = () => {
      focus();
      notification.close();
    };
  }

  #askDuringPress(): Promise<NotificationPermission> {
    this.#waiting.abort();
    this.#waiting = new AbortController();
    const options = { capture: true, once: true, signal: this.#waiting.signal };
    return new Promise((resolve) =>
      addEventListener('click', () => resolve(Notification.requestPermission()), options),
    );
  }
}
