/*
 * Delivers push messages to the page's service worker through the DevTools protocol and reads back
 * the notifications it shows. The registration's id, caught while the home page opens, addresses
 * the worker. A simulated click on a notification must then lead to the reminders, and no client
 * error may have been reported.
 */
import { findChromium } from '../build/browsers.mjs';
import { expect, test } from './support/fixtures';

// Uses the full browser, because the headless one shows no notifications.
test.use({ launchOptions: { executablePath: findChromium() } });
test.skip(({ isMobile }) => isMobile, 'The size of the page makes no difference.');

test('a closed page is stood in for by its worker', async ({ page, context, control, openHome, baseURL }) => {
  await context.grantPermissions(['notifications']);
  await page.addInitScript(() => Object.assign(window, { vapidPublicKey: 'A'.repeat(87) }));
  const session = await context.newCDPSession(page);
  // The listener is attached before `ServiceWorker.enable`, so that no registration event is lost.
  // The scope picks the worker under `/m/js/`.
  const registered = new Promise<string>((resolve) =>
    session.on('ServiceWorker.workerRegistrationUpdated', ({ registrations }) => {
      const [registration] = registrations;
      if (registration?.scopeURL.endsWith('/m/js/')) resolve(registration.registrationId);
    }),
  );
  await session.send('ServiceWorker.enable');
  await openHome(page);
  const registrationId = await registered;
  const shown = () =>
    page.evaluate(async () => {
      const registration = await navigator.serviceWorker.getRegistration('/m/js/');
      return (await registration!.getNotifications()).map(({ title, body }) => `${title}: ${body}`);
    });
  const { origin } = new URL(baseURL!);
  // Delivers one message and returns what is shown right afterwards. A notification may appear
  // later, hence the polling by the callers.
  const push = async (payload: object) => {
    await session.send('ServiceWorker.deliverPushMessage', { origin, registrationId, data: JSON.stringify(payload) });
    return shown();
  };
  // Each poll delivers the message again. Expecting a list of exactly one therefore also means
  // that repeated reminders must not pile up.
  await expect
    .poll(() => push({ type: 'message', appointmentReminder: true }))
    .toEqual(['Vemora: You have an upcoming appointment']);
  // `toContain` is used because the appointment's notification may still be there.
  await expect.poll(() => push({ type: 'treatmentReminder' })).toContain('Vemora: You have a reminder for a treatment');
  // Only a real press may bring the page to the front. This one must still open the reminders.
  await context.serviceWorkers()[0]!.evaluate(`(async () => {
    const notification = (await registration.getNotifications()).find(({ data }) => data);
    dispatchEvent(new NotificationEvent('notificationclick', { notification }));
  })()`);
  await expect(page.getByRole('heading', { level: 1, name: 'Reminders' }).first()).toBeVisible();
  expect(await control.received('/trackClientError')).toEqual([]);
});
