import { findChromium } from '../build/browsers.mjs';
import { expect, test } from './support/fixtures';

// Only the whole browser shows notifications.
test.use({ launchOptions: { executablePath: findChromium() } });
test.skip(({ isMobile }) => isMobile, 'The size of the page makes no difference.');

test('a closed page is stood in for by its worker', async ({ page, context, control, openHome, baseURL }) => {
  await context.grantPermissions(['notifications']);
  await page.addInitScript(() => Object.assign(window, { vapidPublicKey: 'A'.repeat(87) }));
  const session = await context.newCDPSession(page);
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
  await expect
    .poll(async () => {
      const data = JSON.stringify({ type: 'message', appointmentReminder: true });
      await session.send('ServiceWorker.deliverPushMessage', {
        origin: new URL(baseURL!).origin,
        registrationId,
        data,
      });
      return shown();
    })
    .toEqual(['Vemora: You have an upcoming appointment']);
  expect(await control.received('/trackClientError')).toEqual([]);
});
