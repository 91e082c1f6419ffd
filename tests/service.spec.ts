/*
 * Tries the service together with the pages: the demo's sign-in, replies changed for one patient,
 * pushed events, and starts with leftovers in the browser. Tests steer the service through
 * `control` and read the outcome in the page, by its own requests or by what it shows.
 */
import type { User } from '../src/shell/user/user';
import { expect, test } from './support/fixtures';
import { expectHome, openSignIn } from './support/sign-in-page';

test('the demo signs a new patient in and opens the home page', async ({ page }) => {
  await page.goto('demo?language=de');
  await page.waitForURL('**/m/**');
  await expect(page.locator('html')).toHaveAttribute('lang', 'de');
  await expect(page.locator('#tabstrip-search')).toBeVisible();
  const session = await page.evaluate(async () => {
    const { id, language } = await (await fetch('/user-data?tzOffset=0')).json();
    const { vemo } = window as unknown as { vemo: User };
    return { id, language, key: vemo.getUserPrivateData(), stored: localStorage.securityKey as string };
  });
  // If the page has no key, the expected id is undefined and the comparison fails, so this also
  // proves that there is one.
  expect(session).toMatchObject({ id: session.key?.vemoraUserId, language: 'de' });
  expect(session.stored).not.toContain(session.key!.privateKey);
});

test('a test steers what its own patient gets', async ({ page, openHome, control }) => {
  await openHome(page);
  // Turns each outcome into one text, so that a broken connection can be compared like a reply.
  const read = (path: string) =>
    page.evaluate(
      (address) =>
        fetch(address).then(
          async (reply) => `${reply.status} ${await reply.text()}`,
          () => 'no connection',
        ),
      path,
    );
  // Each disturbance is used up by one request, in the order given: first the 400, then the
  // dropped connection, and the third request gets the ordinary reply. The service counts all
  // three, even the dropped one.
  await control.disturb('/check-apple-pass', { status: 400, body: 'Please wait a moment.' });
  await control.disturb('/check-apple-pass', { drop: true });
  expect(await read('/api/v1/check-apple-pass')).toBe('400 Please wait a moment.');
  expect(await read('/api/v1/check-apple-pass')).toBe('no connection');
  expect(await read('/api/v1/check-apple-pass')).toBe('200 {"hasPass":false}');
  expect((await control.received('/check-apple-pass')).length).toBe(3);
});

test('a notification reaches the event stream of the page', async ({ page, openHome, control }) => {
  await openHome(page);
  await page.evaluate(async () => {
    const stream = new EventSource('/sse?isNativeApp=false');
    const event = new Promise((resolve) => stream.addEventListener('message', (e) => resolve(e.data)));
    // Kept on the window and not returned, because `evaluate` would wait for a returned promise,
    // and the event is pushed only later.
    Object.assign(window, { event });
    // Waits until the stream is open, because earlier events are lost.
    await new Promise((resolve) => stream.addEventListener('open', resolve));
  });
  await control.push({ type: 'message', shareId: '1' });
  expect(JSON.parse(await page.evaluate('event'))).toEqual({ type: 'message', shareId: '1' });
});

test('after a restart a browser begins anew, whoever used it before', async ({ page, isMobile }) => {
  test.skip(isMobile, 'the size of the page makes no difference');
  await openSignIn(page);
  // Leaves behind a session and a patient that the service doesn't know. The sign-in page is
  // opened first because the storage belongs to the site.
  await page.evaluate(() => {
    const anonymous = { id: 'gone', anonymousPass: 'gone', language: 'en' };
    Object.assign(localStorage, { sessionCookie: 'earlier', vemoCurrentUser: JSON.stringify(anonymous) });
  });
  await page.goto('m/');
  await page.getByRole('button', { name: 'Continue without an account' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Continue' }).click();
  await page.getByRole('button', { name: 'Accept' }).click();
  await expectHome(page);
});

test('no link to try shows what an earlier one has asked for, and a doctor calls whoever wants it', async ({
  page,
  isMobile,
}) => {
  test.skip(isMobile, 'the size of the page makes no difference');
  // The links open one after the other in the same browser, so whatever one stores is still there
  // for the next.
  const open = async (name: string) => {
    await page.goto('demo/links');
    await page.getByRole('link', { name }).click();
  };
  await open('Questions of a clinic before the sign-in');
  await expect(page.getByRole('heading', { name: 'Welcome to Linden Clinic' })).toBeVisible();
  await open('An invitation to the family');
  await expect(page.getByRole('button', { name: 'Create an account' })).toBeVisible();
  await open('A doctor calls you');
  // The call may take a while to come, hence the longer wait.
  await expect(page.locator('#doctor-thread').getByText('Dr. Anna Weber is calling')).toBeVisible({ timeout: 20_000 });
});
