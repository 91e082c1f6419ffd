/*
 * Checks how links lead into an account: by activating a waiting profile with a password, a code
 * or an account elsewhere, or by coming from a partner. Tests of a waiting profile start a control
 * of their own with `isWaiting` and build the link from its patient. They end with `untilHome` and
 * the id of that patient, because the profile itself has to be opened and not a new account beside
 * it.
 */
import type { Page } from '@playwright/test';
import type { TestPatient } from '../service/control/contract';
import { Control } from './support/control';
import { expect, test } from './support/fixtures';
import { acceptTerms, loseOnce, openSignIn, untilHome } from './support/sign-in-page';

const PASSWORD = 'Good-Health-2';
/**
 * Keeps scheme, host and port of the base address and drops its path.
 */
const origin = (baseURL = '') => new URL(baseURL).origin;

/** Returns the address parameters of the link that opens a waiting profile. */
const linkTo = ({ id, email }: TestPatient) =>
  `desktop=1&profileActivation&userId=${id}&name=Zo%C3%AB%20Berg&email=${encodeURIComponent(email)}`;

async function choosePassword(page: Page): Promise<void> {
  // Without `exact`, the name would also match "Repeat password", since names are compared by
  // substring and without regard to case.
  await page.getByRole('textbox', { name: 'Password', exact: true }).fill(PASSWORD);
  await page.getByRole('textbox', { name: 'Repeat password' }).fill(PASSWORD);
  // Searches within the password step, because the step before it has a button with the same name.
  await page.locator('#password').getByRole('button', { name: 'Continue' }).click();
}

test('a waiting profile gets a password', async ({ page, baseURL, patient }) => {
  // Two patients take part: `waiting` has a profile without a password, while `patient` already
  // has an account, whose address serves for the conflict below.
  const waiting = (await Control.start(origin(baseURL), { isWaiting: true })).patient;
  await openSignIn(page, { query: linkTo(waiting) });
  await page.reload();
  // The link holds the name as `Zo%C3%AB%20Berg`, so this also shows that it is decoded as UTF-8.
  // The reload before it shows that the profile is found again.
  await expect(page.getByText('Zoë Berg')).toBeVisible();
  const email = page.getByLabel('Email', { exact: true });
  await expect(email).toHaveValue(waiting.email);
  const goOn = page.getByRole('button', { name: 'Continue', exact: true });

  await email.fill('zoe@example');
  await goOn.click();
  await expect(page.getByText('Please enter a valid email address')).toBeVisible();
  await email.fill(patient.email);
  await email.press('Enter');
  await expect(page.getByText('There is already an account with this e-mail address.')).toBeVisible();
  // People who have activated the profile before can sign in here. All others go back, and the form must be as before.
  await page.getByRole('button', { name: 'Sign in', exact: true }).click();
  await expect(page.getByRole('button', { name: 'Sign in with email' })).toBeVisible();
  await page.goBack();

  // Typed with a capital letter, although the account gets the address in lower case.
  await email.fill(`Zoe.${waiting.email}`);
  await goOn.click();
  // The first registration gets lost. The second press of the button must succeed with the
  // passwords still in the form, as nothing is typed again.
  await loseOnce(page, '**/registerNewProfile');
  await choosePassword(page);
  await expect(page.getByText('There is a problem with your internet connection.')).toBeVisible();
  await page.locator('#password').getByRole('button', { name: 'Continue' }).click();
  await acceptTerms(page);
  await untilHome(page, waiting.id);
});

test.describe('on one size', () => {
  test.skip(({ isMobile }) => isMobile, 'the size of the page makes no difference');

  test('with a code to prove the address, also after a reload', async ({ page, baseURL }) => {
    const control = await Control.start(origin(baseURL), { isWaiting: true });
    const settings = { featureFlags: { emailVerification: true } };
    await openSignIn(page, { query: linkTo(control.patient), settings });
    await page.getByRole('button', { name: 'Continue', exact: true }).click();
    await expect(page.getByLabel('Enter verification code')).toBeVisible();
    await page.reload();
    // The button belongs to the step with the code, so the reload must have led back there without
    // another press of Continue.
    await page.getByRole('button', { name: 'Send again' }).click();
    await expect(page.getByText('Email sent')).toBeVisible();
    // The code is read only after the second email is confirmed, because sending again may replace
    // the first code.
    await page.getByLabel('Enter verification code').fill((await control.codeFor())!);
    await page.getByRole('button', { name: 'Verify' }).click();
    await choosePassword(page);
    await acceptTerms(page);
    await untilHome(page, control.patient.id);
  });

  test('with an account elsewhere', async ({ page, baseURL }) => {
    const waiting = (await Control.start(origin(baseURL), { isWaiting: true })).patient;
    await openSignIn(page, { query: linkTo(waiting) });
    // Starts to wait before the click, since the window could otherwise open before anybody
    // listens for it.
    const opened = page.waitForEvent('popup');
    await page.getByRole('button', { name: 'Continue with Apple' }).click();
    await (await opened).getByRole('button', { name: 'New to Vemora' }).click();
    const profile = page.locator('#essentials');
    await profile.getByRole('checkbox').check();
    await profile.getByRole('button', { name: 'Create account' }).click();
    await untilHome(page, waiting.id);
  });

  test('links of partners sign in', async ({ page }) => {
    await page.goto('demo/links');
    for (const name of ['Sign in from a partner’s site', 'Sign in from the booking partner']) {
      await page.getByRole('link', { name }).click();
      await untilHome(page);
      // Goes back to the list after each sign-in, so that the next link can be found, including
      // the one after the loop.
      await page.goto('demo/links');
    }
    await page.getByRole('link', { name: 'A partner sends somebody new' }).click();
    const profile = page.locator('#essentials');
    // The name comes from the partner's link, so somebody new does not have to type it.
    await expect(profile.getByLabel('First name')).toHaveValue('Nora');
    await profile.getByRole('checkbox').check();
    await profile.getByRole('button', { name: 'Create account' }).click();
    await untilHome(page);
  });
});
