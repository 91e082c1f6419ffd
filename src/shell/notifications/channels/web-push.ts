import { config } from '../../../config';
import type { ShellServices } from '../../services';
import { stored } from '../../storage/keys';
import type { Channel } from '../channel';
import type { PushPayload } from '../payloads';

const SCOPE = '/m/js/';
const WORKER = `${SCOPE}push-worker.js`;

/** Notifications that were pressed before the page had its services. With a clinic's script, these come late. */
const early: PushPayload[] = [];
let take = (payload: PushPayload): void => void early.push(payload);
// The worker passes on the notifications that were pressed, including one that has opened this page.
globalThis.navigator?.serviceWorker?.addEventListener?.('message', ({ data }) => take(data));

/** Push notifications of a browser. A service worker shows them, even when no page is open. */
export class WebPush implements Channel {
  constructor(
    private readonly services: Pick<ShellServices, 'nativeShell' | 'requests'>,
    receive: (payload: PushPayload) => void,
  ) {
    take = receive;
    // Waits until all services of the page exist.
    queueMicrotask(() => early.splice(0).forEach(receive));
  }

  isOffered(): boolean {
    // If `isSafari` is true, the browser allows a page to subscribe to notifications only after the user has tapped
    // something. This page subscribes without waiting for a tap, so it doesn't offer these notifications in that
    // browser.
    const isSafari = this.services.nativeShell.device.browser.startsWith('Safari');
    return Boolean(config.vapidPublicKey && 'serviceWorker' in navigator && !isSafari);
  }

  /** Subscribes this browser, once for each user. */
  async connect(): Promise<void> {
    const registration = await navigator.serviceWorker.register(WORKER, { scope: SCOPE });
    if (stored.webPushSubscribed.read()) return;
    const worker = registration.installing ?? registration.waiting ?? registration.active;
    if (!worker || !registration.pushManager) return;
    if (worker.state !== 'activated') await activationOf(worker);
    // Ends the subscription of an earlier user who hasn't signed out. Otherwise that user's notifications would still
    // appear here.
    await (await registration.pushManager.getSubscription())?.unsubscribe();
    const subscription = await registration.pushManager.subscribe({
      userVisibleOnly: true,
      applicationServerKey: bytesOf(config.vapidPublicKey),
    });
    await this.services.requests.postJSON('subscribe-push', subscription);
    stored.webPushSubscribed.write('true');
  }

  async disconnect(): Promise<void> {
    stored.webPushSubscribed.remove();
    const registrations = await navigator.serviceWorker.getRegistrations();
    const subscribed = registrations.filter((registration) => registration.pushManager);
    const subscriptions = await Promise.all(subscribed.map(({ pushManager }) => pushManager.getSubscription()));
    await Promise.all(registrations.map((registration) => registration.unregister()));
    const endpoints = subscriptions.map((subscription) => subscription?.endpoint ?? '');
    if (endpoints.length) await this.services.requests.postJSON('unsubscribe-push', { endpoints });
  }
}

const activationOf = (worker: ServiceWorker) =>
  new Promise<void>((resolve) =>
    worker.addEventListener('statechange', () => {
      if (worker.state === 'activated') resolve();
    }),
  );

const bytesOf = (key: string) =>
  Uint8Array.from(atob(key.replaceAll('-', '+').replaceAll('_', '/')), (character) => character.charCodeAt(0));
