/*
 * Takes new patients from their e-mail address, through the proof that it is theirs, to the view
 * that sets a password. The proof is either the typed code or the opened link, and the control
 * supplies the code for both. The address has to be entered first, because the code is asked for
 * by this address. Other tests cover what is refused: a used link, passwords against the rules,
 * and addresses that already have an account or have none.
 */
import { expect, test } from './support/fixtures';
import {
  countRequests,
  enterNewEmail,
  loseOnce,
  newAddress,
  OFFLINE,
  openSignIn,
  proveEmail,
  untilHome,
} from './support/sign-in-page';

test('a new patient proves the e-mail address with the code of the mail', async ({ page, control }) => {
  const email = newAddress();
  await openSignIn(page);
  // Spaces and capital letters must not make another address of it: the code is fetched below for
  // the plain one.
  await enterNewEmail(page, ` ${email.toUpperCase()} `);
  const code = page.getByLabel('Enter verification code');
  await expect(code).toBeFocused();
  const checks = countRequests(page, '/verifyCode');

  await page.keyboard.type('12345');
  await page.keyboard.press('Enter');
  await expect(page.getByText('Please enter 6 digit code')).toBeVisible();
  expect(checks()).toBe(0);
  // The field has to keep both the five digits and the focus after the message. This key then
  // completes 123456, which is long enough to be sent but is the wrong code.
  await page.keyboard.type('6');
  await page.keyboard.press('Enter');
  await expect(page.getByText('The entered verification code is incorrect')).toBeVisible();

  await page.getByRole('button', { name: 'Send again' }).click();
  await expect(page.getByText('Email sent')).toBeVisible();
  // Replaces the wrong digits. The space at the end must not count as a part of the code.
  await code.fill(`${await control.codeFor(email)} `);
  await loseOnce(page, '**/verifyCode');
  await page.keyboard.press('Enter');
  await expect(page.getByText(OFFLINE)).toHaveCount(1);
  await page.getByRole('button', { name: 'Verify' }).dblclick();
  await expect(page.getByRole('heading', { name: 'Set a password' })).toBeVisible();
  await expect(page.locator('#password').getByText(email)).toBeVisible();
  // The three are the wrong code 123456, the request that was lost, and a single one for the
  // double click. The incomplete code has sent none.
  expect(checks()).toBe(3);
});

test.describe('on one size', () => {
  test.skip(({ isMobile }) => isMobile, 'the size of the page makes no difference');

  test('the link of the mail leads on too, and a reload does not lose the code view', async ({ page, control }) => {
    const email = newAddress();
    await openSignIn(page);
    await enterNewEmail(page, email);
    await expect(page.getByText(email)).toBeVisible();
    await page.reload();
    await expect(page.getByLabel('Enter verification code')).toBeVisible();
    // The link opens in the same tab, so the sessionStorage of the waiting page is still there,
    // and the last check has something to find if the page doesn't clear it.
    await page.goto(`email-verified/${await control.codeFor(email)}`);
    await expect(page.getByRole('heading', { name: 'Set a password' })).toBeVisible();
    await expect(page.locator('#password').getByText(email)).toBeVisible();
    // The page must no longer wait for the code. Otherwise it would ask for it after the next sign-out.
    expect(await page.evaluate(() => sessionStorage.getItem('emailVerificationWaiting'))).toBeNull();
  });

  test('a link that has done its work signs nobody out, and tells whoever isn’t signed in what to do', async ({
    page,
    openHome,
    patient,
  }) => {
    await openHome(page);
    await untilHome(page, patient.id);
    await page.goto('email-verified/000000');
    await page.waitForURL('**/m/**');
    await untilHome(page, patient.id);
    await page.goto('logout');
    await expect(page.getByRole('heading', { name: 'Welcome back!' })).toBeVisible();
    // The same link as before, but now without a session. It must explain itself here, whereas it
    // led home while the patient was signed in.
    await page.goto('email-verified/000000');
    await expect(page.getByText('This link no longer works.')).toBeVisible();
  });

  test('the password is typed twice and kept to the rules', async ({ page, control }) => {
    const email = newAddress();
    await openSignIn(page);
    await enterNewEmail(page, email);
    await proveEmail(page, control, email);
    // "Password" would also match "Repeat password" without `exact`, because names are compared by
    // parts and without regard to case.
    const [first, second] = [page.getByLabel('Password', { exact: true }), page.getByLabel('Repeat password')];
    await expect(first).toBeFocused();
    // The first two pairs are equal in both fields, so a difference can't be what is reported. The
    // third pair is long enough, has no spaces and differs in its last digit.
    const cases = [
      ['short1A', 'short1A', 'Password too short.'],
      ['Good health 1', 'Good health 1', 'Password contains spaces'],
      ['Good-Health-1', 'Good-Health-2', 'The entered passwords do not match'],
    ] as const;
    for (const [password, repeated, problem] of cases) {
      await first.fill(password);
      await second.fill(repeated);
      await page.keyboard.press('Enter');
      await expect(page.getByText(problem)).toBeVisible();
      // A refusal must leave the typed password in place, so that it can be corrected.
      await expect(first).toHaveValue(password);
    }
  });

  test('an address that has an account is refused, one without gets to know it', async ({ page, patient }) => {
    await openSignIn(page);
    await enterNewEmail(page, patient.email);
    await expect(page.getByText('A user with this email already exists.')).toBeVisible();
    // Searches inside the sign-up view, since other buttons of the page can have "Sign in" in
    // their names.
    await page.locator('#sign-up').getByRole('button', { name: 'Sign in' }).click();
    await page.getByRole('textbox', { name: 'Continue with email' }).fill(newAddress());
    await page.keyboard.press('Enter');
    await expect(page.getByText("We couldn't find an account with this email")).toBeVisible();
  });
});
