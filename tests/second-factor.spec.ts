import type { Page } from '@playwright/test';
import { authenticatorCode } from '../service/identity';
import type { Control } from './support/control';
import { expect, test } from './support/fixtures';

const phoneNumber = '888123456';
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const codeField = (page: Page) => page.getByRole('textbox', { name: 'Enter 6-digit code' });

async function openSettings(page: Page): Promise<void> {
  await page.locator('#sectionTabStrip [data-section=profile]').click();
  await button(page, 'Settings').click();
  await button(page, 'Two-factor authentication').click();
}

/** Opens the sign-in page as the settings do. */
async function askFor(page: Page, control: Control, requests: Record<string, object>): Promise<void> {
  await page.goto(control.openAddress('/m/icons/icon.svg'), { waitUntil: 'commit' });
  await page.waitForURL('**/icon.svg');
  await page.evaluate((given) => {
    for (const [key, request] of Object.entries(given))
      localStorage.setItem(key, JSON.stringify({ ...request, date: Date.now() }));
    localStorage.setItem('countryCode', '+359');
  }, requests);
  await page.goto('m-login/?desktop=1&noredirect=true');
}

async function enterPassword(page: Page, control: Control): Promise<void> {
  await page.getByRole('textbox', { name: 'Password' }).fill(control.patient.password);
  await page.keyboard.press('Enter');
}

async function enterCode(page: Page, code: string | undefined, isTrusted = true): Promise<void> {
  await codeField(page).fill(code!);
  await page.getByRole('checkbox', { name: "Don't ask again on this device" }).setChecked(isTrusted);
  await codeField(page).press('Enter');
}

test('an authenticator app is added in the settings, and asked for at the next sign-in', async ({
  page,
  control,
  openHome,
}) => {
  await openHome(page);
  await openSettings(page);
  await page.getByRole('switch', { name: 'Authentication app' }).click();
  await expect(page.getByRole('heading', { name: 'Sign in to setup two-factor authentication' })).toBeVisible();
  await enterPassword(page, control);
  const secret = await page.locator('#mfa-key code').innerText();
  await button(page, 'Enter 6-digit code').click();
  await enterCode(page, '000000', false);
  await expect(page.getByText('Incorrect code')).toBeVisible();
  // As the app shows it.
  await enterCode(page, authenticatorCode(secret).replace(/^.../, '$& '), false);
  await button(page, 'Done').click();

  // The home page needs the keys of the account, which only an ordinary sign-in brings.
  await expect(page.getByRole('heading', { name: 'Welcome back!' })).toBeVisible();
  await enterPassword(page, control);
  await enterCode(page, authenticatorCode(secret));
  await expect(page.getByRole('switch', { name: 'Authentication app' })).toBeChecked();
  await expect(button(page, 'Revoke all')).toBeVisible();
});
