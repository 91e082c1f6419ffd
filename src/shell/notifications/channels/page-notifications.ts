import { config } from '../../../config';
import type { Channel } from '../channel';

/** Notifications that the page itself shows while it is open and hidden. */
export class PageNotifications implements Channel {
  isOn = false;
  #waiting = new AbortController();

  isOffered(): boolean {
    return 'Notification' in globalThis && Notification.permission !== 'denied';
  }

  /** The browser asks the user, unless they have answered before. Safari and Firefox do so only during a press: this one
   *  or the next. */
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
