/*
 * Replaces a forgotten password through the sign-in page, with failures placed at each step on the
 * way. Requests are lost or answered by the test, and after each failure the same button is
 * pressed again, so the form must keep what was typed. The second test asks for a code for an
 * address that has no account.
 */
import { expect, test } from './support/fixtures';
import { countRequests, expectHome, loseOnce, OFFLINE, openSignIn } from './support/sign-in-page';

const NEW_PASSWORD = 'Better-Health-2';

test('a forgotten password is replaced with the code of a mail', async ({ page, control, patient }) => {
  await openSignIn(page);
  await page.getByLabel('Continue with email').fill(patient.email);
  await page.getByRole('button', { name: 'Sign in with email' }).click();
  await page.getByRole('button', { name: 'Forgot password?' }).click();
  await expect(page.getByLabel('Email', { exact: true })).toHaveValue(patient.email);
  await loseOnce(page, '**/identity');
  await page.getByRole('button', { name: 'Send reset code' }).click();
  await expect(page.getByText(OFFLINE)).toBeVisible();
  await page.getByRole('button', { name: 'Send reset code' }).dblclick();

  const reset = page.getByRole('button', { name: 'Reset', exact: true });
  await page.getByLabel('Passcode').fill('000000');
  await page.getByLabel('New password').fill(NEW_PASSWORD);
  await page.getByLabel('Repeat password').fill(NEW_PASSWORD);
  await reset.click();
  await expect(page.getByText('The entered verification code is incorrect')).toBeVisible();
  await loseOnce(page, '**/identity');
  await reset.click();
  await expect(page.getByText(OFFLINE)).toBeVisible();
  await expect(page.getByLabel('New password')).toHaveValue(NEW_PASSWORD);
  const expired = { status: 400, json: { __type: 'ExpiredCodeException', message: 'Invalid code provided.' } };
  // Answers one request in place of the service, so that no code really has to run out. The next
  // request goes through again.
  await page.route('**/identity', (route) => route.fulfill(expired), { times: 1 });
  await reset.click();
  await expect(page.getByText('This code has expired.')).toBeVisible();
  // Only the code is replaced. Both password fields must still hold their values from before the
  // failures.
  await page.getByLabel('Passcode').fill((await control.codeFor())!);

  // The new password is stored and the code is used up, but the sign-in after that fails. It can be repeated.
  await loseOnce(page, '**/auth/amazon*');
  // Waits for the failed request, because the previous message has the same text and may still be fading.
  const lost = page.waitForEvent('requestfailed', (request) => request.url().includes('/auth/amazon'));
  // The wait for the failed request was set up before this click, because an event that comes
  // before anyone listens is lost.
  await reset.click();
  await lost;
  await expect(page.getByText(OFFLINE)).toBeVisible();
  // Counts from here on, so the lost exchange isn't included. The double click must lead to a
  // single one.
  const exchanges = countRequests(page, '/auth/amazon');
  await reset.dblclick();
  await expectHome(page);
  expect(exchanges()).toBe(1);
});

test('an address without an account gets no code', async ({ page, isMobile }) => {
  test.skip(isMobile, 'the size of the page makes no difference');
  // Runs before the page's own scripts, so the page finds these values as if this address had
  // signed in here before. That's why no address is typed in this test.
  await page.addInitScript(() => {
    localStorage.setItem('provider', 'amazon');
    localStorage.setItem('user-email', 'nobody@example.com');
  });
  await openSignIn(page);
  await page.getByRole('button', { name: 'Forgot password?' }).click();
  await page.getByRole('button', { name: 'Send reset code' }).click();
  await expect(page.getByText("User with this email doesn't exist.")).toBeVisible();
  await expect(page.getByLabel('Email', { exact: true })).toBeFocused();
});
