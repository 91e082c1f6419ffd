import type { Page } from '@playwright/test';
import { expect, test } from './support/fixtures';

/** Goes as far as the profile form. */
async function signUp(page: Page) {
  await page.goto('/m-login/');
  await page.getByRole('button', { name: 'Create an account' }).click();
  const start = page.locator('#sign-up');
  await start.getByPlaceholder('Email').fill(`${crypto.randomUUID()}@example.org`);
  await start.getByRole('button', { name: 'Continue', exact: true }).click();
  const password = page.locator('#password');
  await password.getByLabel('Password', { exact: true }).fill('Correct-horse-1');
  await password.getByLabel('Repeat password').fill('Correct-horse-1');
  await password.getByRole('button', { name: 'Continue', exact: true }).click();
  return page.locator('#essentials');
}

test('a new account goes through the profile form to the home page, by keyboard alone', async ({ page }) => {
  const form = await signUp(page);
  await form.getByLabel('First name').focus();
  for (const entry of ['Ada', 'Lind', '30', 'Apr', '1984', 'Female']) {
    await page.keyboard.type(entry);
    await page.keyboard.press('Tab');
  }
  const registration = page.waitForRequest('**/registerNewProfile');
  await page.keyboard.press('Enter');
  await expect(form.getByText('Please agree to the Terms')).toBeVisible();
  await expect(form.getByRole('checkbox')).toBeFocused();
  await page.keyboard.press('Space');
  await page.keyboard.press('Enter');
  expect((await registration).postDataJSON()).toMatchObject({
    firstName: 'Ada',
    lastName: 'Lind',
    birthDate: { day: 30, month: 4, year: 1984 },
    sex: 2,
  });
  await page.waitForURL((url) => url.pathname === '/m/');
});

test('after a lost connection a second press goes on with what was entered', async ({ page }) => {
  const form = await signUp(page);
  await form.getByLabel('First name').fill('Ada');
  await form.getByRole('checkbox').check();
  // The account is made, but nobody hears of it.
  await page.route(
    '**/registerNewProfile',
    async (route) => {
      await route.fetch();
      await route.abort();
    },
    { times: 1 },
  );
  await form.getByRole('button', { name: 'Create account' }).click();
  await expect(page.getByText('There is a problem with your internet connection')).toBeVisible();
  await expect(form.getByLabel('First name')).toHaveValue('Ada');
  await form.getByRole('button', { name: 'Create account' }).click();
  await page.waitForURL((url) => url.pathname === '/m/');
});
