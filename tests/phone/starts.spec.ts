/*
 * Starts the application under poor conditions and checks that the patient is told and can go on.
 * The connection is cut by refusing requests to the service, while the phone's own files still
 * load. One test goes through three starts in a row: before any sign-in, with stored records and
 * with the storage emptied. The others cover the demo and signing out while offline.
 */
import type { Page } from '@playwright/test';
import { application, phones } from '../support/addresses';
import { expect, test } from '../support/fixtures';
import { startOnPhone } from '../support/phone-buttons';
import { openSettings, row } from '../support/settings';

/** Makes the service unreachable. Files that are installed on the phone still load. Resolves with a function that
 *  restores the connection. */
async function cut(page: Page): Promise<() => Promise<void>> {
  // The two stars match every address under the service. The same pattern has to be given to
  // `route` and `unroute`, since the second finds the handler by it.
  const service = `${application.url}**`;
  await page.route(service, (route) => route.abort());
  return () => page.unroute(service);
}

for (const system of ['ios', 'android'] as const)
  test(`${system} starts without a connection, for the first time and later, and says so`, async ({
    control,
    page,
  }) => {
    const { email, password } = control.patient;
    const mend = await cut(page);
    await page.goto(phones[system]);
    await page.getByRole('textbox', { name: 'Continue with email' }).fill(email);
    await page.getByRole('button', { name: 'Sign in with email' }).click();
    await expect(page.getByRole('alertdialog')).toContainText('There is a problem with your internet connection.');
    // The connection returns before the alert is closed, so that the same button, pressed again
    // with the same address, now succeeds.
    await mend();
    await page.getByRole('button', { name: 'OK', exact: true }).click();
    await page.getByRole('button', { name: 'Sign in with email' }).click();
    await page.getByRole('textbox', { name: 'Password' }).fill(password);
    await page.getByRole('button', { name: 'Sign in', exact: true }).click();
    await expect(page.locator('#tabstrip-search')).toBeVisible();

    const mendAgain = await cut(page);
    // The records from the sign-in are still stored, so this start gets as far as the search tab
    // without a connection and reports the problem only in a popup.
    await page.goto(phones[system]);
    await expect(page.locator('.popup')).toContainText('There was a problem while loading.');
    await expect(page.locator('#tabstrip-search')).toBeVisible();
    await mendAgain();

    // Simulates a patient who has signed in with an earlier version, which has stored no records.
    await page.evaluate(() => localStorage.clear());
    const mendLast = await cut(page);
    await startOnPhone(page, system, control);
    const alert = page.getByRole('alertdialog');
    await expect(alert).toContainText('There was a problem connecting to Vemora.');
    // With nothing stored, the application can't go on and shows an alert. The connection has to
    // be back before its button is pressed, because that press is expected to bring up the search
    // tab.
    await mendLast();
    await alert.getByRole('button').click();
    await expect(page.locator('#tabstrip-search')).toBeVisible();
  });

test('the demo signs its patient in on a phone, too', async ({ page }) => {
  await page.goto(`${phones.android}demo`);
  await expect(page.locator('#tabstrip-search')).toBeVisible();
});

test('who signs out without a connection, with something unfinished, reads so and can sign in again', async ({
  control,
  page,
}) => {
  await startOnPhone(page, 'android', control);
  await openSettings(page);
  // Stands in for an unfinished entry: a page that prevents this event makes the browser ask
  // before it is left.
  await page.evaluate(() => addEventListener('beforeunload', (event) => event.preventDefault()));
  // The function that restores the connection is not kept, so the sign-in page has to appear while
  // the service is still out of reach.
  await cut(page);
  await row(page, 'Sign out').click();
  await expect(page.getByRole('alertdialog')).toContainText('You are currently offline.');
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  await page.getByRole('button', { name: 'Sign in', exact: true }).click();
  await expect(page.getByRole('heading', { name: 'Welcome back!' })).toBeVisible();
});
