/*
 * Covers the form that stands between a sign-in and the home page, for new patients and for those
 * whose partner asks for more. The tests open the sign-in page, reach the form through an account
 * or a changed answer of the service, and end at home. Between these points they check what is
 * easily lost: the focus, entries already made, and the single effect of a repeated press. Routes
 * that replace or drop an answer are set before the step that triggers the request.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './support/fixtures';
import { beginAccount, countRequests, expectHome, OFFLINE, openSignIn, signIn } from './support/sign-in-page';

test('a new patient fills in the profile by keyboard and gets home', async ({ page, control }) => {
  await openSignIn(page);
  const form = await beginAccount(page, control);
  await expect(form.getByLabel('First name')).toBeFocused();
  // Tab follows each entry, so the list has to keep the order of the fields. The date takes three
  // of them: '30', 'Apr' and '1984' arrive as day 30, month 4 and year 1984.
  for (const entry of ['Ada', 'Lind', '30', 'Apr', '1984', 'Female']) {
    await page.keyboard.type(entry);
    await page.keyboard.press('Tab');
  }
  // The first Enter comes without consent and has to move the focus to the checkbox. That is why
  // Space can tick it next, with no click in between.
  await page.keyboard.press('Enter');
  await expect(form.getByText('Please agree to the Terms')).toBeVisible();
  await expect(form.getByRole('checkbox')).toBeFocused();
  await page.keyboard.press('Space');
  const registration = page.waitForRequest('**/registerNewProfile');
  await page.keyboard.press('Enter');
  expect((await registration).postDataJSON()).toMatchObject({
    firstName: 'Ada',
    lastName: 'Lind',
    birthDate: { day: 30, month: 4, year: 1984 },
    sex: 2,
  });
  await expectHome(page);
});

test('the documents that a partner wants accepted can be read without leaving the form', async ({
  page,
  control,
  isMobile,
}) => {
  // This text becomes the name of the checkbox that is ticked further down.
  await page.route('**/getConsentsTexts/*', (route) => route.fulfill({ json: ['My doctor may see my records.'] }));
  await openSignIn(page, { settings: { isOrdavioLogin: true } });
  const form = await beginAccount(page, control);
  await form.getByLabel('First name').fill('Ada');
  await form.getByRole('button', { name: 'Terms of use' }).click();
  await expect(page.getByText('Doctors answer within the time that they state.')).toBeVisible();
  if (isMobile) await page.locator('#terms-and-conditions-view-mobile').getByRole('link', { name: 'Back' }).click();
  else {
    // With a transparent background, the text would be mixed with the form behind it.
    await expect(page.getByRole('dialog')).toHaveCSS('background-color', 'rgb(255, 255, 255)');
    await page.getByRole('dialog').getByRole('button', { name: 'Close' }).click();
  }
  // Reading the terms must not have cleared what was entered before.
  await expect(form.getByLabel('First name')).toHaveValue('Ada');
  await form.getByLabel('Last name').fill('Lind');
  await form.getByRole('checkbox', { name: 'My doctor may see my records.' }).check();
  await form.getByRole('button', { name: 'Create account' }).click();
  await expectHome(page);
});

test.describe('on one size', () => {
  test.skip(({ isMobile }) => !isMobile, 'the size of the page makes no difference');

  test('when the answer gets lost, a second press goes on with the account that was made', async ({
    page,
    control,
  }) => {
    await openSignIn(page);
    const form = await beginAccount(page, control);
    await form.getByLabel('First name').fill('Ada');
    await form.getByRole('checkbox').check();
    // The request reaches the service and takes effect there, but its answer is dropped, so the
    // page sees a failed connection although the account exists. The type is taken from the
    // handler that Page.route accepts.
    const lose = async (route: Parameters<Parameters<Page['route']>[1]>[0]) => {
      await route.fetch();
      await route.abort();
    };
    // Applies to the first request alone; the second press gets its real answer.
    await page.route('**/registerNewProfile', lose, { times: 1 });
    await form.getByRole('button', { name: 'Create account' }).click();
    await expect(page.getByText(OFFLINE)).toBeVisible();
    await expect(form.getByLabel('First name')).toHaveValue('Ada');
    await form.getByRole('button', { name: 'Create account' }).click();
    await expectHome(page);
  });

  test('a patient of a partner adds what the partner asks for', async ({ page, patient }) => {
    const required = { required: true };
    const patientEssentialsConfig = { firstName: required, lastName: required, 'patientPhone.phoneNumber': required };
    await openSignIn(page, { settings: { isOrdavioLogin: true, patientEssentialsConfig } });
    // Lets the real sign-in happen and changes its answer on the way back. JSON leaves out
    // undefined values, so the profile arrives without a phone number.
    await page.route('**/auth/amazon?*', async (route) => {
      const response = await route.fetch();
      const { loginInfo, ...data } = await response.json();
      const profileData = { ...loginInfo.profileData, patientPhone: undefined, isOrdavioCompatible: false };
      await route.fulfill({ response, json: { ...data, loginInfo: { ...loginInfo, profileData } } });
    });
    await signIn(page, patient);

    const form = page.locator('#essentials');
    await form.getByRole('checkbox').check();
    // Both names are emptied to show that the focus goes to the first gap. Once they are filled,
    // the next press has to stop at the phone number.
    await form.getByLabel('First name').fill('');
    await form.getByLabel('Last name').fill('');
    await form.getByRole('button', { name: 'Save' }).click();
    await expect(form.getByLabel('First name')).toBeFocused();
    await form.getByLabel('First name').fill('Ada');
    await form.getByLabel('Last name').fill('Lind');
    // Counts from before the press that stops at the missing number, so the 1 at the end also
    // shows that this press sent nothing.
    const saves = countRequests(page, '/validateEssentials');
    await form.getByRole('button', { name: 'Save' }).click();
    const number = form.getByRole('textbox', { name: 'Phone number' });
    await expect(number).toBeFocused();
    await page.keyboard.type('0881 234 567');
    // Choosing the country removes the spaces and the leading zero: '0881 234 567' becomes
    // '881234567'.
    await form.getByLabel('Country').selectOption('Bulgaria +359');
    await expect(number).toHaveValue('881234567');
    // Two quick presses must lead to one request.
    await form.getByRole('button', { name: 'Save' }).dblclick();
    await expectHome(page);
    expect(saves()).toBe(1);
  });
});
