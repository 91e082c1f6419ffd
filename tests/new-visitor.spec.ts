/*
 * Two visitors who begin without an account are followed through the browser. One signs up in
 * German, signs out and resets a forgotten password. The other accepts an invitation without an
 * account and creates one later. In both cases userOf is read before and after the way of signing
 * in changes, and the results are compared, so a switch to a different user fails the test.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './support/fixtures';
import { openSettings, row } from './support/settings';
import { beginAccount, expectHome, newAddress, untilHome } from './support/sign-in-page';

const PASSWORD = 'Good-Health-1';
const BETTER_PASSWORD = 'Better-Health-2';

/** Resolves with the id of the home page's user, and the private key for their records. */
const userOf = async (page: Page) => {
  // The function below reads window.vemo without a check, so it would throw on a page that doesn't
  // have it yet.
  await untilHome(page);
  return page.evaluate(() => {
    const { vemo } = window as unknown as { vemo: { id: string; getUserPrivateData(): { privateKey: string } } };
    return [vemo.id, vemo.getUserPrivateData().privateKey];
  });
};

test('from the first visit to a forgotten password, in German', async ({ page, control }) => {
  const email = newAddress();
  await page.goto('');
  await page.getByRole('button', { name: 'Change language' }).click();
  await page.getByRole('radio', { name: 'Deutsch' }).click();
  await page.getByRole('button', { name: 'Konto erstellen' }).click();
  await page.locator('#sign-up').getByLabel('Weiter mit E-Mail').fill(email);
  await page.getByRole('button', { name: 'Weiter', exact: true }).click();
  await expect(page.getByRole('heading', { name: 'E-Mail' })).toBeVisible();
  // The argument of fill is evaluated before fill waits for its field. The heading is therefore
  // awaited first, or the code would be asked for right after the press.
  await page
    .locator('#email-verification')
    .getByRole('textbox')
    .fill((await control.codeFor(email))!);
  await page.getByRole('button', { name: 'Bestätigen' }).click();
  // Labels match by part of their text, so without exact this one would also find "Passwort
  // wiederholen", and fill refuses to choose between two fields.
  await page.getByLabel('Passwort', { exact: true }).fill(PASSWORD);
  await page.getByLabel('Passwort wiederholen').fill(PASSWORD);
  await page.getByRole('button', { name: 'Weiter', exact: true }).click();
  await page.getByLabel('Vorname').fill('Ada');
  await page.getByLabel('Nachname').fill('Lind');
  await page.getByRole('checkbox').check();
  await page.getByRole('button', { name: 'Konto erstellen' }).click();
  await expectHome(page);
  const [id] = await userOf(page);

  await openSettings(page, 'Einstellungen');
  await expect(page.getByText(email)).toBeVisible();
  await row(page, 'Abmelden').click();
  await expect(page.getByRole('heading', { name: 'Schön, dass Sie wieder da sind!' })).toBeVisible();
  await expect(page.getByText('Ada Lind')).toBeVisible();
  await page.getByRole('button', { name: 'Passwort vergessen?' }).click();
  await page.getByRole('button', { name: 'Code senden' }).click();
  // Awaited on its own for the same reason as at the sign-up: codeFor would otherwise run straight
  // after the press, and this address has already had a code before.
  const code = page.getByLabel('Code', { exact: true });
  await code.waitFor();
  await code.fill((await control.codeFor(email))!);
  await page.getByLabel('Neues Passwort').fill(BETTER_PASSWORD);
  await page.getByLabel('Passwort wiederholen').fill(BETTER_PASSWORD);
  await page.getByRole('button', { name: 'Zurücksetzen' }).click();
  await expectHome(page);
  // Compares the id alone. The private key is left out here, unlike in the next test.
  expect((await userOf(page))[0]).toBe(id);
});

test('who was invited and began without an account adds one later, and keeps everything', async ({ page, control }) => {
  await page.goto('demo/links/family');
  await page.getByRole('button', { name: 'Continue without an account' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Continue' }).click();
  await page.getByRole('button', { name: 'Accept' }).click();
  await expectHome(page);
  const user = await userOf(page);
  await page.locator('#sectionTabStrip [data-section=profile]').click();
  await page.getByRole('button', { name: 'Edit', exact: true }).click();
  await page.getByLabel('Weight, kg').fill('61');
  await page.getByRole('button', { name: 'Update', exact: true }).click();
  // The name is matched only at its start, so the button is found whatever value follows, and the
  // value is checked separately.
  await expect(page.getByRole('button', { name: /^Weight/ })).toContainText('61');

  await openSettings(page);
  await row(page, 'Create an account').click();
  // The patient can still change their mind, also after a reload.
  await expect(page.getByText('What you have entered without an account moves only to a new one.')).toBeVisible();
  await page.reload();
  await page.locator('#login-main').getByRole('button', { name: 'Back' }).click();
  await expectHome(page);
  expect(await userOf(page)).toEqual(user);

  await openSettings(page);
  await row(page, 'Create an account').click();
  await page.waitForURL('**/m-login/**');
  const email = newAddress();
  const profile = await beginAccount(page, control, email);
  await profile.getByLabel('First name').fill('Ada');
  await profile.getByRole('checkbox').check();
  await profile.getByRole('button', { name: 'Create account' }).click();
  await expectHome(page);
  // toEqual compares the id and the private key. Comparing ids alone would miss a key that was
  // replaced when the account was created.
  expect(await userOf(page)).toEqual(user);
  await openSettings(page);
  await expect(page.getByText(email)).toBeVisible();
  await page.goBack();
  await expect(page.getByRole('button', { name: /^Weight/ })).toContainText('61');
  await page.locator('#profile-family').click();
  await expect(page.locator('#tabstrip-profile-family').getByText('Martha Jensen')).toBeVisible();
});
