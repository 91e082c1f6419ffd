/*
 * Checks the account settings from the page through to the service: language, reminders, feedback,
 * export, sign-out and deletion. One group runs in a browser, the other in the phone's
 * application, and each skips where the other runs. Failures are arranged with `control.disturb`
 * before the action, which is often repeated to show that the page has recovered. Besides the
 * messages, the tests look at what the service has received and at what is still stored on the
 * device.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './support/fixtures';
import { insideThePhone, raiseOnPhone } from './support/phone';
import { openSettings, row } from './support/settings';

const OFFLINE = 'You are currently offline. Please try again later.';

async function openAccountData(page: Page) {
  await openSettings(page);
  await row(page, 'Account data').click();
}

/** Expects a message with this text, and closes it. */
async function expectMessage(page: Page, text: string) {
  // The assertion waits for the dialog, so this can be called right after the action that raises
  // it. Closing the dialog matters too: the next call could otherwise meet the old one.
  await expect(page.getByRole('alertdialog')).toContainText(text);
  await page.getByRole('alertdialog').getByRole('button', { name: 'OK', exact: true }).click();
}

/** Resolves with the names of everything that the page has stored on the device, in local storage and in IndexedDB. */
const keptNames = (page: Page) =>
  page.evaluate(async () => {
    // Turns a database request into a promise. It is declared in here because `evaluate` sends
    // only this function to the page, where nothing from the surrounding module exists.
    const answer = <Value>(request: IDBRequest<Value>) =>
      new Promise<Value>((resolve, reject) => {
        request.onsuccess = () => resolve(request.result);
        request.onerror = () => reject(request.error);
      });
    // The page must have set up its database before. Otherwise `open` would create an empty one,
    // and the transaction below would throw because the store is missing.
    const database = await answer(indexedDB.open('vemora'));
    const keys = await answer(database.transaction('items').objectStore('items').getAllKeys());
    // A connection left open would block the page when it wants to delete or upgrade the database.
    database.close();
    // The suffix tells database keys from those of local storage. The owner's id stays in front,
    // so callers can filter both kinds with `startsWith`.
    return [...Object.keys(localStorage), ...keys.map((key) => `${key} in the database`)].sort();
  });

test.describe('in a browser', () => {
  test.skip(({ isMobile }) => isMobile, 'The size of the page makes no difference.');

  test.beforeEach(({ page, openHome }) => openHome(page));

  test('another language opens the page again, unless it could not be saved', async ({ page, control }) => {
    await openSettings(page);
    const language = page.getByRole('combobox', { name: 'Language' });
    // The disturbance meets a single request, so the second choice of the same language below goes
    // through.
    await control.disturb('/language/', { status: 500 });
    await language.selectOption('Deutsch');
    await expectMessage(page, OFFLINE);
    // After the failure the list must show the language that is still in force, not the one that
    // was refused.
    await expect(language).toHaveValue('en');

    await language.selectOption('Deutsch');
    await expect(page.locator('#sectionTabStrip').getByRole('button', { name: 'Profil', exact: true })).toBeVisible();
  });

  test('reminders are switched off, and stay as they were when that fails', async ({ page, control, context }) => {
    await openSettings(page);
    await row(page, 'Notification settings').click();
    const reminders = page.getByRole('switch', { name: 'Reminders for treatments' });
    await control.disturb('/notifications', { status: 500 });
    await reminders.click();
    await expectMessage(page, OFFLINE);
    await expect(reminders).toBeChecked();

    await context.setOffline(true);
    await reminders.click();
    await expectMessage(page, OFFLINE);
    await expect(reminders).toBeChecked();
    await context.setOffline(false);

    await reminders.click();
    await expect(reminders).not.toBeChecked();
    // Three clicks make two requests: the one answered with 500 and the last one. The offline
    // click never reached the service. Both bodies hold `false`, so a failed try does not turn
    // round the value that the next click sends.
    await expect
      .poll(async () => (await control.received('/notifications')).map(({ body }) => body))
      .toEqual([{ sendNotifications: false }, { sendNotifications: false }]);
  });

  test('whose session has ended is told so and signs in again', async ({ page, control }) => {
    await openSettings(page);
    await row(page, 'Notification settings').click();
    const reminders = page.getByRole('switch', { name: 'Reminders for treatments' });
    // The switch must be there before the session ends. Otherwise reading the settings would meet
    // the ended session, and not the click that is tested here.
    await reminders.waitFor();
    await control.signOut();
    await reminders.click();
    await expectMessage(page, 'Session expired. Please sign in again.');
    await expect(page.getByRole('heading', { name: 'Welcome back!' })).toBeVisible();
  });

  test('what can’t be read because the session has ended leads to the sign-in', async ({ page, control }) => {
    await page.getByRole('button', { name: 'Profile', exact: true }).click();
    await page.getByRole('button', { name: 'Sofie' }).click();
    await expect(page.getByRole('heading', { name: 'Sofie Jensen' })).toBeVisible();
    await control.signOut();
    // Opens a section that has to be read from the service. A failed read shows its notice within
    // the page, with a button to sign in, whereas the failed write in the test above raises a
    // dialog.
    await page.locator('#profile-images').click();
    await expect(page.getByRole('alert')).toContainText('Session expired. Please sign in again.');
    await page.getByRole('button', { name: 'Sign in', exact: true }).click();
    await expect(page.getByRole('heading', { name: 'Welcome back!' })).toBeVisible();
  });

  test('feedback is sent by keyboard alone', async ({ page, control }) => {
    await openSettings(page);
    await row(page, 'Send feedback').focus();
    await page.keyboard.press('Enter');
    await page.getByLabel('Email (Optional)').fill('Martha');
    await page.getByRole('textbox', { name: 'Feedback' }).fill('It helps me.');
    const send = page.getByRole('button', { name: 'Send', exact: true });
    await send.press('Enter');
    // Besides showing the error, the page must move the focus to the faulty field, so that
    // somebody without a mouse can correct it at once.
    await expect(page.getByRole('alert')).toHaveText('The entered email is invalid');
    await expect(page.getByLabel('Email (Optional)')).toBeFocused();
    await page.getByLabel('Email (Optional)').fill('Martha@Example.com');
    await control.disturb('/feedback', { drop: true });
    await send.press('Enter');
    await expectMessage(page, OFFLINE);
    await send.press('Enter');
    await expect(page.getByRole('status').getByRole('heading', { name: 'Thank you!' })).toBeFocused();
    const sent = await control.received('/feedback');
    // Looks at the last request, because the dropped try may have been recorded as well. The
    // address typed with capitals arrives in lower case, in the field `hash`.
    expect(sent.at(-1)!.body).toEqual({ hash: 'martha@example.com', text: 'It helps me.' });
  });

  test('an export is taken on once a day', async ({ page, control, patient }) => {
    await openAccountData(page);
    const email = page.getByLabel('Email');
    await email.fill('martha@example');
    const send = page.getByRole('button', { name: 'Send download link' });
    await send.click();
    await expect(page.getByRole('alert')).toHaveText('The entered email is invalid');
    await email.fill('MARTHA+1@EXAMPLE.COM');
    await send.click();
    await expectMessage(page, 'Your request has been received');
    await email.press('Enter');
    await expectMessage(page, 'There is a request in progress. Please try again in 24 hours');
    // Takes the first request, which is the accepted one. The second try only has to lead to the
    // message about a request in progress.
    const [request] = await control.received('/requestExport');
    // The plus sign must arrive as `%2B`, since a bare plus in a query is read as a space. Unlike
    // in the feedback, the capitals stay.
    expect(request!.url).toContain('lang=en&email=MARTHA%2B1%40EXAMPLE.COM');
    expect(request!.headers['x-vemora-user-key']).toBe(patient.securityKey.privateKey);
  });

  test('signing out ends the session and takes the private key away', async ({ page, patient }) => {
    await openSettings(page);
    await expect(page.getByText(patient.email)).toBeVisible();
    await row(page, 'Sign out').click();
    await page.waitForURL('**/m-login/**');
    expect(await page.evaluate(() => localStorage.securityKey)).toBeUndefined();
    // `page.request` shares the cookies of the page, so the 401 shows that the session has ended
    // on the service and not just on the screen.
    expect((await page.request.get('user-data')).status()).toBe(401);
  });

  test('who signs out, and stays for what is unfinished, finds the page covered until they are back', async ({
    page,
  }) => {
    await openSettings(page);
    // This handler makes the browser ask before it leaves the page, and the next line answers that
    // the user stays. The sign-out has ended the session by then, so the open page must hide its
    // records.
    await page.evaluate(() => addEventListener('beforeunload', (event) => event.preventDefault()));
    page.on('dialog', (question) => question.dismiss());
    await row(page, 'Sign out').click();
    await expect(page.getByRole('main', { name: 'Session expired. Please sign in again.' })).toBeFocused();
  });

  test('a sign-out without a connection says so, and the next start asks for a sign-in', async ({ page, context }) => {
    await openSettings(page);
    await context.setOffline(true);
    await row(page, 'Sign out').click();
    await expectMessage(page, OFFLINE);
    // The next user of the device must not see any records.
    await expect(page.getByRole('main', { name: 'Session expired. Please sign in again.' })).toBeFocused();
    // The sign-out never reached the service, so the session may still stand there. The page must
    // ask for a sign-in all the same.
    await context.setOffline(false);
    await page.reload();
    await expect(page.getByRole('heading', { name: 'Welcome back!' })).toBeVisible();
  });

  test('an account is deleted with the right word only, and nothing of it stays', async ({
    page,
    control,
    patient,
  }) => {
    await openAccountData(page);
    // Passed as a string because `$cs` exists only in the page, unknown to TypeScript here. The
    // entry lands in the database under the patient's id, so that the deletion has something to
    // clear there as well as in local storage.
    await page.evaluate(`$cs.addToCache('allProtocols', [{ _id: 'large' }])`);
    // Records of somebody who has used this device without an account. They must stay.
    const ofOther = { vemoCurrentUser: '{"id":"x9"}', x9profile: '{}' };
    await page.evaluate((items) => Object.assign(localStorage, items), ofOther);
    // Taken after both additions, so that the refused deletion below can be compared with
    // everything that has to survive it.
    const kept = await keptNames(page);
    expect(kept).toContain(`${patient.id}allProtocols in the database`);
    await row(page, 'Delete your account').click();
    await page.getByRole('alertdialog').getByRole('button', { name: 'Delete' }).click();
    const dialog = page.getByRole('dialog', { name: 'Delete' });
    const word = dialog.getByRole('textbox');
    await expect(word).toBeFocused();
    // The comparison minds the case: `delete` is refused without a request to the service, and
    // only `DELETE` passes.
    await page.keyboard.type('delete');
    await page.keyboard.press('Enter');
    await expectMessage(page, 'The control phrase is incorrect.');
    await expect(word).toHaveValue('');
    expect(await control.received('/removePersonalData')).toEqual([]);

    await control.disturb('/removePersonalData', { status: 400, body: 'You have an appointment tomorrow.' });
    await word.fill('DELETE');
    await dialog.getByRole('button', { name: 'Delete' }).click();
    await expectMessage(page, 'You have an appointment tomorrow.');
    // Nothing that was stored may be missing after the refusal. Names that were added in the
    // meantime do no harm, as `arrayContaining` ignores them.
    expect(await keptNames(page)).toEqual(expect.arrayContaining(kept));
    // The page must receive events again: otherwise this request fails.
    await control.push({ type: 'message' });

    // Counts the service workers registered for the whole origin, whatever their scope.
    const pushWorkers = () => page.evaluate(async () => (await navigator.serviceWorker.getRegistrations()).length);
    await page.evaluate(async () => {
      Object.assign(window, { vapidPublicKey: 'A'.repeat(87) });
      await navigator.serviceWorker.register('/m/js/push-worker.js', { scope: '/m/js/' });
    });
    // Makes sure that a worker is there to be removed. Without this, the 0 at the end would prove
    // nothing.
    expect(await pushWorkers()).toBe(1);
    // The service deletes the account, but its reply is lost, so the page must find that out by itself.
    await control.disturb('/removePersonalData', { drop: true, after: true });
    await row(page, 'Delete your account').click();
    await page.getByRole('alertdialog').getByRole('button', { name: 'Delete' }).click();
    // `word` is a locator and is looked up anew at each use, so it finds the field of the dialog
    // that has just been opened again.
    await word.fill('DELETE');
    await page.keyboard.press('Enter');
    await page.waitForURL('**/m-login/?noredirect=true**');
    expect((await keptNames(page)).filter((name) => name.startsWith(patient.id))).toEqual([]);
    const left = await page.evaluate(() => ({ ...localStorage }));
    expect(left).toMatchObject(ofOther);
    // Searches the values too, not only the names, because facts about the patient could also be
    // stored under a key without the id.
    for (const fact of [patient.id, patient.email, 'Jensen']) expect(JSON.stringify(left)).not.toContain(fact);
    expect(await pushWorkers()).toBe(0);
  });

  test('an account that another device has deleted takes its copies along once the service says so', async ({
    page,
    patient,
  }) => {
    await openSettings(page);
    const kept = await keptNames(page);
    // Deletes the account past the page, as another device would, so that the open page learns
    // nothing of it.
    const ended = await page.request.post('api/v1/removePersonalData', {
      headers: { 'X-Vemora-User-Key': patient.securityKey.privateKey },
      data: { amazonIdentityId: patient.securityKey.id },
    });
    // Checks two preconditions at once: without stored records there would be nothing to clear,
    // and without a successful reply the account would still exist.
    expect([kept.some((name) => name.startsWith(patient.id)), ended.ok()]).toEqual([true, true]);
    await page.reload();
    await expect(page.getByRole('heading', { name: 'Welcome back!' })).toBeVisible();
    // The end of a session deletes nothing on the device, because the patient may only have to sign in again.
    expect((await keptNames(page)).some((name) => name.startsWith(patient.id))).toBe(true);
    // Only this attempt to sign in tells the page that the account is gone, and that is when the
    // copies must go.
    await page.getByRole('textbox', { name: 'Password' }).fill(patient.password);
    await page.keyboard.press('Enter');
    await expect(page.getByText("User with this email doesn't exist.")).toBeVisible();
    // Polls, because the clearing may still be under way when the message appears.
    await expect.poll(async () => (await keptNames(page)).filter((name) => name.startsWith(patient.id))).toEqual([]);
    await page.reload();
    await expect(page.getByText('Welcome back!')).toBeHidden();
    expect(await page.evaluate(() => JSON.stringify({ ...localStorage }))).not.toContain('Jensen');
  });

  test('whoever keeps the account is back at the row that asked', async ({ page }) => {
    await openAccountData(page);
    await row(page, 'Delete your account').press('Enter');
    await page.getByRole('alertdialog').getByRole('button', { name: 'Delete' }).press('Enter');
    await expect(page.getByRole('dialog', { name: 'Delete' }).getByRole('textbox')).toBeFocused();
    await page.keyboard.press('Escape');
    // The button that opened the last dialog is gone by now, so the focus has to return to the row
    // where it all began.
    await expect(row(page, 'Delete your account')).toBeFocused();
  });

  test('whoever may only read gets no controls that write', async ({ page }) => {
    // Waits until the page has started, because the next line uses globals that the page's own
    // scripts define.
    await expect(page.locator('#tabstrip-search')).toBeVisible();
    await page.evaluate('vemo.customData.isReadOnly = true; $ms.prepareReadOnlyMode()');
    // Stands for a screen that opens later.
    await page.evaluate(
      `document.body.insertAdjacentHTML('beforeend', '<button class="phr-write-action">Add</button>')`,
    );
    // The button came after the mode was set, so it is not enough to hide the controls that were
    // present at that moment.
    await expect(page.getByText('Add', { exact: true })).toBeHidden();
  });
});

test.describe('in the phone’s application', () => {
  test.skip(({ isMobile }) => !isMobile, 'It runs on phones.');

  test.beforeEach(async ({ page, control }) => {
    await insideThePhone(page);
    // `commit` returns as soon as the reply begins to arrive. The next line does the real waiting,
    // until the tabs can be used.
    await page.goto(control.openAddress('/m/home.en.html'), { waitUntil: 'commit' });
    await expect(page.locator('#tabstrip-search')).toBeVisible();
  });

  test('another language opens the other page', async ({ page }) => {
    await openSettings(page);
    await page.getByRole('combobox', { name: 'Language' }).selectOption('Български');
    await page.waitForURL('**/m/home.bg.html**');
    await expect(page.locator('#sectionTabStrip').getByRole('button', { name: 'Профил' })).toBeVisible();
  });

  test('signing out first takes the phone off notifications', async ({ page, control }) => {
    // The slash in the token is there to test the encoding: in the path of the DELETE request it
    // must arrive as `%2F`.
    await raiseOnPhone(page, 'registration', { registrationId: 'token/1' });
    // The sign-out can only take a token off that the page has stored, so the test waits for it
    // first.
    await expect.poll(() => page.evaluate(() => localStorage.deviceToken)).toBe('token/1');
    await openSettings(page);
    await row(page, 'Sign out').click();
    await page.waitForURL('**/m/login.en.html**');
    const sent = (await control.received()).map(({ method, url }) => `${method} ${url}`);
    // The comparison includes the order. The device has to be removed while the session lasts, and
    // `/m-logout` ends it. The filter leaves out all requests that have nothing to do with this.
    expect(sent.filter((request) => /DELETE|logout/.test(request))).toEqual([
      'DELETE /api/v1/device/token%2F1',
      'GET /m-logout',
    ]);
  });

  test('a sign-out that fails says so, and the next start asks for a sign-in', async ({ page, control }) => {
    await openSettings(page);
    await control.disturb('/m-logout', { status: 500 });
    // Here the message is a dialog of the browser, which blocks the page until it is accepted. So
    // the test listens before it clicks, and the click does not wait for what follows.
    const message = page.waitForEvent('dialog');
    await row(page, 'Sign out').click({ noWaitAfter: true });
    expect((await message).message()).toBe(OFFLINE);
    await (await message).accept();
    await page.reload();
    await expect(page.getByRole('heading', { name: 'Welcome back!' })).toBeVisible();
  });
});
