/*
 * Uses the application through nginx and checks both what a patient can do there and what nginx
 * writes to its logs. The fixture starts nginx for a test, hands it the settings, and stops it
 * afterwards; the test reads the logs through the same object. Pages are opened at the web
 * server's address, so the tests depend on nginx answering there.
 */
import { readFileSync } from 'node:fs';
import { findNginx } from '../build/browsers.mjs';
import { webServer } from './support/addresses';
import { quickBrowser } from './support/browser';
import { expectMedia, watchCalls } from './support/calls';
import { test as base, expect } from './support/fixtures';
import { type Nginx, startNginx } from './support/nginx';
import { newAddress, signIn } from './support/sign-in-page';

const test = base.extend<{ nginx: Nginx }>({
  nginx: async ({ page }, use) => {
    const nginx = startNginx();
    // A server that was just started may not answer yet, so toPass repeats the request and the
    // writing until both succeed.
    await expect(async () => {
      // Requested through the web server, because the settings contain the address under which they were requested.
      nginx.writeSettings(await (await page.request.get(`${webServer.url}config.js`)).text());
    }).toPass();
    await use(nginx);
    // Runs when the test is over, even if it failed, and is awaited so that the next test can
    // start its own nginx.
    await nginx.stop();
  },
});

test.skip(({ isMobile }) => isMobile, 'The size of the page makes no difference.');
test.skip(!findNginx(), 'Left out: nginx is missing here.');
test.slow();
// Runs one test after the other, because each needs the web server's port.
test.describe.configure({ mode: 'default' });
// The args are joined by hand, because this key replaces the one that comes with quickBrowser.
test.use({
  ignoreHTTPSErrors: true,
  launchOptions: { ...quickBrowser, args: [...quickBrowser.args, '--ignore-certificate-errors'] },
});

const rash = readFileSync(new URL('../service/demo/files/rash.jpg', import.meta.url));
/**
 * Adds 5,000,000 zero bytes after the end of the picture. Decoders ignore what follows the image,
 * so it stays a valid photo but becomes a large upload.
 */
const photo = { name: 'arm.jpg', mimeType: 'image/jpeg', buffer: Buffer.concat([rash, Buffer.alloc(5e6)]) };

test('behind nginx as docs/server.md sets it up, a patient signs in, sends a large photo, is called, and signs in again when the session has ended', async ({
  control,
  nginx,
  page,
}) => {
  await watchCalls(page);
  await control.change({ answerTime: 1000 });

  await page.goto(webServer.url);
  await signIn(page, control.patient);
  await page.getByRole('button', { name: 'Messages' }).click();
  await page.locator('#tabstrip-messages .thread-row').first().click();
  const thread = page.locator('#doctor-thread');
  // Starts waiting before the clicks and is awaited after them, or the event could pass unnoticed.
  const chooser = page.waitForEvent('filechooser');
  await thread.getByRole('button', { name: 'Upload from device' }).click();
  await page.getByRole('button', { name: 'Upload image' }).click();
  await (await chooser).setFiles([photo]);
  await page.locator('#select-image-preview').getByRole('button', { name: 'Send' }).click();
  await expect.poll(async () => (await control.received('newMessage')).length).toBe(1);

  await thread.getByRole('textbox', { name: 'Type a message...' }).fill('call');
  await page.keyboard.press('Enter');
  await page.locator('.join-call').getByRole('button', { name: 'Start video call' }).click();
  await expectMedia(page);
  await page.getByRole('button', { name: 'Leave call' }).click();
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  await expect(page.getByText('You were in a video call').last()).toBeVisible();

  await control.signOut();
  await page.goto(webServer.url);
  await expect(page.getByRole('heading', { name: 'Welcome back!' })).toBeVisible();
  // Any line that nginx logged on the way, for example about a refused upload, fails the test
  // here.
  expect(nginx.readLogs()).toBe('');
});

test('what nginx logs names files that are missing, but no address that opens somebody’s records', async ({
  control,
  nginx,
  page,
}) => {
  const [share] = await control.records('share');
  const email = newAddress();
  await page.request.post('api/v1/sendCode', { data: { email } });
  const code = await control.codeFor(email);
  for (const link of [`shares/${share!._id}`, `email-verified/${code}`, 'm-login/?familyInvitationCode=invited']) {
    // Returns once the navigation is committed, without waiting for the page to load, so the fetch
    // can still go out under the link's own address.
    await page.goto(webServer.url + link, { waitUntil: 'commit' });
    // Requests a missing file, because browsers send the address of the page with the request.
    expect(await page.evaluate(() => fetch('/m/assets/lost.js').then(({ status }) => status))).toBe(404);
  }
  // Expects one entry for each of the three links; the s flag lets the pattern span lines. Waiting
  // for all three also keeps the next check from passing on logs that are still incomplete.
  await expect.poll(() => nginx.readLogs()).toMatch(/(lost\.js.*){3}/s);
  expect(nginx.readLogs()).not.toMatch(new RegExp(`${share!._id}|${code}|invited`));
});
