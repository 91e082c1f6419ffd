/** What a service worker is given, as far as we use it. The compiler's own types of it exclude those of a page. */
interface WorkerScope {
  addEventListener(type: 'push', handler: (event: PushEvent) => void): void;
  addEventListener(type: 'notificationclick', handler: (event: NotificationEvent) => void): void;
  importScripts(address: string): void;
  registration: {
    showNotification(title: string, options: NotificationOptions & { renotify: boolean }): Promise<void>;
  };
  clients: {
    matchAll(options: { type: 'window'; includeUncontrolled: boolean }): Promise<PageClient[]>;
    openWindow(address: string): Promise<PageClient | null>;
  };
}

interface LongEvent extends Event {
  /** The worker stays until the work is done. */
  waitUntil(work: Promise<unknown>): void;
}

interface PushEvent extends LongEvent {
  data: { text(): string } | null;
}

interface NotificationEvent extends LongEvent {
  notification: Notification;
}

interface PageClient {
  url: string;
  focus(): Promise<unknown>;
  postMessage(message: unknown): void;
}

export const worker = globalThis as unknown as WorkerScope;
