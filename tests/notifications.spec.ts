/*
 * Checks how the page takes in notifications and requests to open a certain place. In a browser,
 * control pushes the notifications and cookies carry the requests; on the phone, raiseOnPhone
 * brings notifications, a token and links as events. The ids noted by listen are kept in the page
 * itself, so they are lost on a reload, and listen has to come after openHome. The two groups
 * exclude each other by isMobile.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './support/fixtures';
import { insideThePhone, raiseOnPhone } from './support/phone';
import { turnTab } from './support/tab';

/** Notes notifications in the order in which the page handles them, by an event that scripts of editions can use.
 *  Resolves with a function that reads the notes. */
async function listen(page: Page): Promise<() => Promise<string[]>> {
  // The script below uses the emitter at once and would throw if it didn't exist yet. It also
  // starts a new list, so calling listen again drops the earlier notes.
  await page.waitForFunction('window.vemoWhiteEventEmitter');
  await page.evaluate(`
    window.handled = [];
    vemoWhiteEventEmitter.bind('app.whiteNotification', ({ payload }) => handled.push(payload.messageId));
  `);
  return () => page.evaluate('handled');
}

/**
 * The extra fields come last and so override the defaults. The messageId is what listen notes.
 */
const payload = (messageId: string, fields: object = {}) => ({
  type: 'message',
  messageId,
  _isWhiteNotification: true,
  ...fields,
});

test.describe('in a browser', () => {
  test.skip(({ isMobile }) => isMobile, 'The size of the page makes no difference.');

  test('each notification arrives once and in order, whatever the connection and the tab do', async ({
    page,
    context,
    control,
    openHome,
  }) => {
    await openHome(page);
    const handled = await listen(page);
    await control.push(payload('1'));
    await expect.poll(handled).toEqual(['1']);
    // Nothing waits for a stream between these steps, so connections can be interrupted at
    // different stages of opening and closing. The count of listeners further down shows whether
    // any were left over.
    for (let time = 0; time < 10; time++) {
      await context.setOffline(true);
      await turnTab(page, 'hidden');
      await context.setOffline(false);
      await turnTab(page, 'visible');
    }
    // Hides the tab and waits until all its event streams are closed. An event that arrives on a closing stream is
    // lost, which does no harm, because the page reads everything again when it returns. A stream that was still
    // opening appears a little later, so there must be none for four looks in a row.
    const leaveTab = async () => {
      await turnTab(page, 'hidden');
      let silent = 0;
      // One look with a listener starts the count again: 1, 0, 0, 1, 0, 0, 0, 0 listeners give 0,
      // 1, 2, 0, 1, 2, 3, 4, and only then does the poll end.
      const looks = async () => {
        silent = (await control.listeners()) ? 0 : silent + 1;
        return silent;
      };
      await expect.poll(looks, { intervals: [100] }).toBe(4);
    };
    await leaveTab();
    await turnTab(page, 'visible');
    await control.push(payload('2'));
    await expect.poll(handled).toEqual(['1', '2']);
    // More than one would mean that an earlier stream is still open beside the current one.
    expect(await control.listeners()).toBe(1);

    await leaveTab();
    // Not awaited yet, so the tab returns while the pushes are under way. The second push starts
    // only after the first has finished, which fixes the order that is expected below.
    const sent = control.push(payload('3')).then(() => control.push(payload('4')));
    await turnTab(page, 'visible');
    await sent;
    await expect.poll(handled).toEqual(['1', '2', '3', '4']);
  });

  test('the site asks for something by cookie: it is done once, and a broken request only reported', async ({
    page,
    context,
    baseURL,
    control,
    openHome,
  }) => {
    const cookie = (name: string, value: string) => ({ name: `appRequest-${name}`, value, url: baseURL! });
    // The last value ends in an incomplete percent escape, on which decodeURIComponent throws.
    await context.addCookies([
      // Has no effect here, because only a phone gets the result of a payment in this way.
      cookie('payment-result', '1'),
      cookie('open-unread-messages', '1'),
      cookie('join-group', '%E0%A4%A'),
    ]);
    await openHome(page, { hash: '#tabstrip-search' });
    // The request wins over the hash, which named the search.
    await expect(page.locator('#tabstrip-messages')).toBeVisible();
    // Exactly one report is expected, although three cookies were set: the broken request causes
    // it, and the other two must not.
    expect(await control.received('/trackClientError')).toHaveLength(1);
    expect(await page.evaluate('document.cookie')).not.toContain('appRequest');
    // A goto that changes only the hash doesn't load the page again, but the reload does in any
    // case. As the cookies are gone by now, the hash decides this time.
    await page.goto('m/?desktop=1#tabstrip-search');
    await page.reload();
    await expect(page.locator('#tabstrip-search')).toBeVisible();
  });

  test('the link of a partner opens its place, also for whoever is signed in', async ({
    page,
    context,
    baseURL,
    openHome,
  }) => {
    const requests = ['auth', 'protocol'].map((name) => ({ name: `appRequest-${name}`, value: '1', url: baseURL! }));
    await context.addCookies(requests);
    await openHome(page);
    await expect(page.locator('#tabstrip-profile')).toBeVisible();
  });
});

test.describe('in the phone’s application', () => {
  test.skip(({ isMobile }) => !isMobile, 'It runs on phones.');

  test.beforeEach(({ page }) => insideThePhone(page));

  test('what comes before the start waits for it, and a tap opens the section', async ({ page, control, openHome }) => {
    let answer!: () => void;
    const asked = new Promise<void>((resolve) => (answer = resolve));
    // Holds back the user's data until the test calls answer, so the events below arrive before
    // the page has started. The route must be in place before openHome.
    await page.route('**/user-data?*', async (route) => {
      await asked;
      await route.continue();
    });
    await page.addInitScript(() => localStorage.removeItem('vemo'));
    await openHome(page);
    const handled = await listen(page);
    await raiseOnPhone(page, 'registration', { registrationId: 'token-1' });
    for (const additionalData of [
      payload('1'),
      payload('2'),
      { type: 'treatmentReminder', foreground: false },
      payload('3'),
    ])
      await raiseOnPhone(page, 'notification', { additionalData });
    // Nothing may be handled while the data is held back. Afterwards the three ids appear in the
    // order of their events; the reminder between them carries no messageId and shows its effect
    // in the section that opens.
    expect(await handled()).toEqual([]);
    answer();
    await expect.poll(handled).toEqual(['1', '2', '3']);
    await expect(page.getByRole('heading', { level: 1, name: 'Reminders' })).toBeVisible();
    const devices = async () => (await control.received('/api/v1/device')).map(({ body }) => body);
    const first = { oldDeviceToken: null, newDeviceToken: 'token-1', devicePlatform: 2 };
    expect(await devices()).toEqual([first]);
    // Reports a new token, as the phone's application itself does.
    await page.evaluate(`onNotificationGCM({ event: 'registered', regid: 'token-2' })`);
    // Each report names the token it replaces: null gives way to token-1, and token-1 to token-2.
    const second = { oldDeviceToken: 'token-1', newDeviceToken: 'token-2', devicePlatform: 2 };
    await expect.poll(devices).toEqual([first, second]);
  });

  test('a link of the site opens what it names', async ({ page, openHome }) => {
    await openHome(page);
    await expect(page.locator('#tabstrip-search')).toBeVisible();
    await page.waitForFunction('window.vemoWhiteEventEmitter');
    await page.evaluate(`vemoWhiteEventEmitter.bind('appRequest.customRequest', (data) => { window.request = data })`);
    // The name in the path becomes a key, custom-request turning into customRequest, and the plus
    // sign must arrive as it is, not as a space.
    await raiseOnPhone(page, 'openAppLink', { path: '/app-request/custom-request/a+b', params: {} });
    await expect.poll(() => page.evaluate('window.request')).toEqual({ customRequest: 'a+b' });
    await raiseOnPhone(page, 'openAppLink', { path: '/app-request/open-unread-messages/1', params: {} });
    await expect(page.locator('#tabstrip-messages')).toBeVisible();
  });
});
