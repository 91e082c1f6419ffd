import { config } from '../../../config';
import type { Channel } from '../channel';

/** Notifications that the page itself shows while it is open and hidden. */
export class PageNotifications implements Channel {
  isOn = false;

  isOffered(): boolean {
    return 'Notification' in globalThis && Notification.permission !== 'denied';
  }

  /** The browser asks the user, unless they have answered before. */
  async connect(): Promise<void> {
    if (this.isOffered()) this.isOn = (await Notification.requestPermission()) === 'granted';
  }

  disconnect(): void {
    this.isOn = false;
  }

  show(text: string): void {
    const notification = new Notification(text, { icon: config.webNotficationIcon });
    notification.onclick = () => {
      focus();
      notification.close();
    };
  }
}
