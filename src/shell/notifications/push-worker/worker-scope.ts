/** The parts of a service worker's global object that are used here. TypeScript's own types for it can't be combined
 *  with those of a page. */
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
  /** Keeps the worker running until `work` has ended. */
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
