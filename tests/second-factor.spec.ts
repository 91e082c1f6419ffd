import type { Page } from '@playwright/test';
import { authenticatorCode } from '../service/identity';
import type { Control } from './support/control';
import { expect, test } from './support/fixtures';

interface Account {
  email: string;
  password: string;
}

/** Opens the sign-in page as the settings do. */
async function askFor(page: Page, control: Control, values: Record<string, unknown>): Promise<void> {
  await page.goto(control.openAddress('/m/icons/icon.svg'), { waitUntil: 'commit' });
  await page.waitForURL('**/icon.svg');
  await page.evaluate((requests) => {
    for (const [key, value] of Object.entries(requests))
      localStorage[key] =
        typeof value === 'string' ? value : JSON.stringify({ date: Date.now(), ...(value as object) });
  }, values);
  await page.goto('m-login/?desktop=1&noredirect=true');
  await expect(page.locator('#app-starting')).toBeHidden();
}

async function enterPassword(page: Page, { password }: Account): Promise<void> {
  await page.getByRole('textbox', { name: 'Password' }).fill(password);
  await page.getByRole('button', { name: 'Sign in', exact: true }).click();
}

test('screens', async ({ page, patient, control }, info) => {
  const shot = (name: string) =>
    page.waitForTimeout(500).then(() => page.screenshot({ path: `/tmp/sf/${info.project.name}-${name}.png` }));
  await askFor(page, control, { softwareTokenMfa: { checked: true } });
  await shot('1login');
  await enterPassword(page, patient);
  await expect(page.locator('#mfa-key')).toBeVisible();
  await shot('2key');
  const secret = (await page.locator('#mfa-key code').textContent())!;
  await page.getByRole('button', { name: 'Enter 6-digit code' }).click();
  await shot('3code');
  await page.locator('#mfa-enter-key').getByRole('textbox').fill('000 000');
  await page.getByRole('button', { name: 'Confirm' }).click();
  await expect(page.getByText('Incorrect code')).toBeVisible();
  await shot('4wrong');
  await page.locator('#mfa-enter-key').getByRole('textbox').fill(authenticatorCode(secret));
  await page.getByRole('button', { name: 'Confirm' }).click();
  await expect(page.locator('#mfa-done')).toBeVisible();
  await shot('5done');
});

test('sms', async ({ page, patient, control }, info) => {
  const shot = (name: string) =>
    page.waitForTimeout(500).then(() => page.screenshot({ path: `/tmp/sf/${info.project.name}-${name}.png` }));
  await askFor(page, control, { smsMfa: { checked: true }, countryCode: '+359' });
  await enterPassword(page, patient);
  await expect(page.locator('#mfa-enter-phone')).toBeVisible();
  await shot('6phone');
  await page.getByRole('textbox', { name: 'Phone number' }).fill('1e5');
  await page.getByRole('button', { name: 'Continue' }).click();
  await shot('7phone');
  await page.getByRole('textbox', { name: 'Phone number' }).fill('0888123456');
  await page.getByRole('button', { name: 'Continue' }).click();
  await expect(page.locator('#mfa-confirm-sms')).toBeVisible();
  await shot('8sms');
  await page
    .locator('#mfa-confirm-sms')
    .getByRole('textbox')
    .fill((await control.codeFor())!);
  await page.getByRole('button', { name: 'Continue' }).click();
  await expect(page.locator('#mfa-sms-done')).toBeVisible();
  await shot('9done');
});
