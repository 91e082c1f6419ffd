import { randomUUID } from 'node:crypto';
import { expect, test } from './support/fixtures';
import { expectHome, openSignIn } from './support/sign-in-page';

test('somebody who signed out is greeted, and may be somebody else', async ({ page, openHome, patient }) => {
  await openHome(page);
  await page.goto('logout');
  await expect(page.getByRole('heading', { name: 'Welcome back!' })).toBeVisible();
  await expect(page.getByText(patient.email)).toBeVisible();
  await page.getByRole('button', { name: 'Switch account' }).click();
  await expect(page.getByLabel('Continue with email')).toBeVisible();
  await page.goBack();
  await page.getByRole('textbox', { name: 'Password' }).fill(patient.password);
  await page.keyboard.press('Enter');
  await expectHome(page);
});

test('the application can be used without an account', async ({ page }) => {
  await openSignIn(page);
  await page.getByRole('button', { name: 'Continue without an account' }).click();
  const alert = page.getByRole('dialog', { name: 'You can use Vemora without signing up' });
  await alert.getByRole('button', { name: 'Cancel' }).click();
  await expect(alert).toBeHidden();
  await page.getByRole('button', { name: 'Continue without an account' }).click();
  await alert.getByRole('button', { name: 'Continue' }).click();
  await expect(page.getByRole('heading', { name: 'Before you proceed' })).toBeVisible();
  await page.getByRole('button', { name: 'Accept' }).click();
  await expectHome(page);
});

test('the page can be read in another language from the first screen', async ({ page, isMobile }) => {
  test.skip(isMobile, 'the size of the page makes no difference');
  await openSignIn(page);
  await page.getByRole('button', { name: 'Change language' }).click();
  await page.getByRole('radio', { name: 'Deutsch' }).click();
  await expect(page.getByRole('heading', { name: 'Bei Vemora für Patienten anmelden' })).toBeVisible();
});

test('a keyboard is enough', async ({ page, patient, isMobile }) => {
  test.skip(isMobile, 'phones have none');
  await openSignIn(page);
  await page.keyboard.type(patient.email);
  await page.keyboard.press('Enter');
  await expect(page.getByRole('textbox', { name: 'Password' })).toBeFocused();
  await page.keyboard.type('wrong');
  // Shown on wish.
  await page.keyboard.press('Tab');
  await page.keyboard.press('Space');
  await expect(page.getByRole('textbox', { name: 'Password' })).toHaveAttribute('type', 'text');
  await page.keyboard.press('Shift+Tab');
  await page.keyboard.press('Enter');
  await expect(page.getByText('Email or password is incorrect')).toBeVisible();
  await expect(page.getByRole('textbox', { name: 'Password' })).toBeFocused();
  await page.keyboard.press('Control+A');
  await page.keyboard.type(patient.password);
  await page.keyboard.press('Enter');
  await expectHome(page);
});

test('an account that can not be used is said once, and what was typed stays', async ({ page, request, isMobile }) => {
  test.skip(isMobile, 'the size of the page makes no difference');
  const password = 'Good-Health-1';
  const unconfirmed = `${randomUUID()}@example.com`;
  await request.post('identity', {
    headers: { 'X-Amz-Target': 'AWSCognitoIdentityProviderService.SignUp', 'Content-Type': 'application/json' },
    data: { Username: unconfirmed, Password: password, UserAttributes: [] },
  });
  for (const [email, problem] of [
    ['nobody@example.com', "User with this email doesn't exist."],
    [unconfirmed, 'An unknown error occurred.'],
  ] as const) {
    await page.goto('m-login/');
    await page.evaluate((address) => {
      localStorage.setItem('provider', 'amazon');
      localStorage.setItem('user-email', address);
    }, email);
    await openSignIn(page);
    const entry = page.getByRole('textbox', { name: 'Password' });
    await entry.fill(password);
    await page.keyboard.press('Enter');
    await expect(page.getByText(problem)).toHaveCount(1);
    await expect(entry).toHaveValue(password);
    await expect(page.getByRole('button', { name: 'Sign in', exact: true })).toHaveAttribute('aria-busy', 'false');
  }
});
