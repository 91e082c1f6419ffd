import announcements from 'virtual:texts/announcements';
import { completeConfiguration, config } from '../../../config';
import { parseJson } from '../../storage/stored-value';
import type { PushPayload } from '../payloads';
import { worker } from './worker-scope';

const HOME = '/m/';

// `config.js` contains the name of the product. It is written for a page, so it needs a global `window`.
Object.assign(globalThis, { window: globalThis });
try {
  worker.importScripts(`${HOME}config.js`);
} catch (error) {
  console.warn('The settings could not be loaded. Those of the build hold.', error);
}
completeConfiguration();

worker.addEventListener('push', (event) => event.waitUntil(show(event.data?.text())));
worker.addEventListener('notificationclick', (event) => {
  event.notification.close();
  event.waitUntil(openHome(event.notification.data));
});

/** Shows a notification for every push, because browsers otherwise withdraw the permission. */
function show(data = ''): Promise<void> {
  const payload = parseJson<Partial<PushPayload>>(data);
  const language = navigator.languages.map((tag) => tag.slice(0, 2)).find((name) => name in announcements) ?? 'en';
  const texts = announcements[language]!;
  const isTreatment = payload?.type === 'treatmentReminder';
  // The text names neither the sender nor the content, because other people could read it.
  const body = isTreatment
    ? texts.newTreatmentWebNotificationAlert
    : payload?.appointmentReminder
      ? texts.newReminderWebNotificationAlert
      : texts.newMessageWebNotificationAlert;
  return worker.registration.showNotification(config.clientConfig.productName, {
    body,
    icon: new URL(config.webNotficationIcon, location.origin + HOME).href,
    // Replaces an earlier notification that has the same text, and makes a sound again.
    tag: body,
    renotify: true,
    // A press on a reminder of a treatment opens the doses that are due.
    data: isTreatment ? { type: payload.type, foreground: false } : undefined,
  });
}

/** Shows the home page, and opens it if necessary. `tapped`: data of the notification that the user has tapped */
async function openHome(tapped?: PushPayload): Promise<void> {
  const pages = await worker.clients.matchAll({ type: 'window', includeUncontrolled: true });
  const home = pages.find(({ url }) => new URL(url).pathname === HOME);
  const page = home ?? (await worker.clients.openWindow(HOME));
  if (tapped) page?.postMessage(tapped);
  await home?.focus();
}
