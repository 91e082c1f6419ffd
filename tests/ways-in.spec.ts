/*
 * Checks the ways into the application: as a returning patient, without an account, in another
 * language, by keyboard alone and with an address that is not confirmed yet. The tests go through
 * the real sign-in screens and end on the home page, apart from the one about the language.
 * Several of them lose a single request on purpose and then repeat the same step, which has to
 * work the second time. Where the patient of the fixtures does not fit, a test starts a `Control`
 * of its own.
 */
import { Control } from './support/control';
import { expect, test } from './support/fixtures';
import { countRequests, expectHome, loseOnce, OFFLINE, openSignIn, signIn, untilHome } from './support/sign-in-page';

test('somebody who signed out is greeted, and may be somebody else', async ({ page, openHome, patient, baseURL }) => {
  // A second patient on the same server, whose address can be typed in place of the greeted one.
  const other = (await Control.start(new URL(baseURL!).origin)).patient;
  await openHome(page);
  await page.goto('logout');
  await expect(page.getByRole('heading', { name: 'Welcome back!' })).toBeVisible();
  await expect(page.getByText(patient.email)).toBeVisible();
  await page.getByRole('button', { name: 'Switch account' }).click();
  await page.getByLabel('Continue with email').fill(other.email);
  await page.keyboard.press('Enter');
  await expect(page.getByText('Please enter your password for')).toBeVisible();
  // Two steps back: from the password to the address, and from there to the greeting.
  await page.goBack();
  await page.goBack();
  await expect(page.getByRole('heading', { name: 'Welcome back!' })).toBeVisible();
  // The greeted patient must be able to sign in, whatever address was typed before.
  await page.reload();
  await expect(page.getByText(patient.email)).toBeVisible();
  await page.getByRole('textbox', { name: 'Password' }).fill(patient.password);
  await page.keyboard.press('Enter');
  await untilHome(page, patient.id);
});

test('the application can be used without an account', async ({ page }) => {
  await openSignIn(page);
  await page.getByRole('button', { name: 'Continue without an account' }).click();
  const alert = page.getByRole('dialog', { name: 'You can use Vemora without signing up' });
  // Cancel comes first, to show that the dialog can be closed and opened again without harm.
  await alert.getByRole('button', { name: 'Cancel' }).click();
  await expect(alert).toBeHidden();
  // The lost round has to come first, because the successful one leaves this screen for the terms.
  for (const connection of ['lost', 'there']) {
    if (connection === 'lost') await loseOnce(page, '**/user-data-mobile/**');
    await page.getByRole('button', { name: 'Continue without an account' }).click();
    await alert.getByRole('button', { name: 'Continue' }).click();
    // Exactly one notice: the failure may not be reported twice.
    if (connection === 'lost') await expect(page.getByText(OFFLINE)).toHaveCount(1);
  }
  await expect(page.getByRole('heading', { name: 'Before you proceed' })).toBeVisible();
  await loseOnce(page, '**/updateTermsAccepted');
  await page.getByRole('button', { name: 'Accept' }).click();
  await expect(page.getByText(OFFLINE)).toHaveCount(1);
  // Counting starts after the lost request, so only the double click is measured. Its two clicks
  // may send one answer between them.
  const answers = countRequests(page, '/updateTermsAccepted');
  await page.getByRole('button', { name: 'Accept' }).dblclick();
  await expectHome(page);
  expect(answers()).toBe(1);
});

test('the page can be read in another language from the first screen', async ({ page, isMobile }) => {
  test.skip(isMobile, 'the size of the page makes no difference');
  await openSignIn(page);
  await page.getByRole('button', { name: 'Change language' }).click();
  await loseOnce(page, '**/language/de');
  await page.getByRole('radio', { name: 'Deutsch' }).click();
  await expect(page.getByText(OFFLINE)).toHaveCount(1);
  // The choice must fall back to the language that is still in use, or the second click on Deutsch
  // would change nothing.
  await expect(page.getByRole('radio', { name: 'English' })).toBeChecked();
  await page.getByRole('radio', { name: 'Deutsch' }).click();
  await expect(page.getByRole('heading', { name: 'Bei Vemora für Patienten anmelden' })).toBeVisible();
});

test('a keyboard is enough', async ({ page, patient, isMobile }) => {
  test.skip(isMobile, 'phones have none');
  await openSignIn(page);
  // Typing without a click works only if the field for the address has the focus from the start.
  await page.keyboard.type(patient.email);
  await page.keyboard.press('Enter');
  await expect(page.getByRole('textbox', { name: 'Password' })).toBeFocused();
  await page.keyboard.type('wrong');
  // Shows the password.
  await page.keyboard.press('Tab');
  await page.keyboard.press('Space');
  await expect(page.getByRole('textbox', { name: 'Password' })).toHaveAttribute('type', 'text');
  // Back from the button to the field, where Enter submits the form instead of switching the
  // display of the password again.
  await page.keyboard.press('Shift+Tab');
  await page.keyboard.press('Enter');
  await expect(page.getByText('Email or password is incorrect')).toBeVisible();
  await expect(page.getByRole('textbox', { name: 'Password' })).toBeFocused();
  // Selects the wrong password, so that typing replaces it and does not add to it.
  await page.keyboard.press('Control+A');
  await page.keyboard.type(patient.password);
  await page.keyboard.press('Enter');
  await expectHome(page);
});

test('an account whose address was never proved is opened with the code of a mail', async ({
  page,
  baseURL,
  isMobile,
}) => {
  test.skip(isMobile, 'the size of the page makes no difference');
  // The fixture's patient is not used here: this test needs an account that is created as
  // unconfirmed.
  const control = await Control.start(new URL(baseURL!).origin, { isUnconfirmed: true });
  await openSignIn(page);
  await signIn(page, control.patient);
  await expect(page.getByText("This account's email address is not confirmed yet.")).toBeVisible();

  // After going back, the form must be usable again.
  await page.goBack();
  await page.getByRole('button', { name: 'Sign in', exact: true }).click();
  await page.getByLabel('Enter verification code').fill('000000');
  await page.keyboard.press('Enter');
  await expect(page.getByText('The entered verification code is incorrect')).toBeVisible();
  await page.getByRole('button', { name: 'Send again' }).click();
  await expect(page.getByText('Email sent')).toBeVisible();
  // The code is read after the second mail was asked for, so that it is not one from before.
  await page.getByLabel('Enter verification code').fill((await control.codeFor())!);
  // The code is right this time but the request is lost. Verify must then work without typing the
  // code again.
  await loseOnce(page, '**/auth/amazon*');
  await page.keyboard.press('Enter');
  await expect(page.getByText(OFFLINE)).toBeVisible();
  await page.getByRole('button', { name: 'Verify' }).click();
  await expectHome(page);
});
