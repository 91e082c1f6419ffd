/*
 * Fills in the forms that a clinic puts before or after the creation of an account, and checks
 * what is sent with the registration. A form is opened by its id in the address. Then beginAccount
 * proves an email address, fillInProfile completes the profile, and the answers travel in
 * loginForms of the registerNewProfile request. The tests also cover passing a form by, reloading,
 * changing the language and a failed save.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './support/fixtures';
import {
  beginAccount,
  enterNewEmail,
  expectHome,
  loseOnce,
  newAddress,
  OFFLINE,
  proveEmail,
} from './support/sign-in-page';

/**
 * Waits until the starting screen is gone, because keys pressed before that might not reach the
 * form.
 */
async function openForm(page: Page, id: string): Promise<void> {
  await page.goto(`app-request/form-id/${id}`);
  await expect(page.locator('#app-starting')).toBeHidden();
}

/**
 * Presses the keys strictly one after another, since each may move the focus on which the next
 * depends.
 */
async function press(page: Page, ...keys: string[]): Promise<void> {
  for (const key of keys) await page.keyboard.press(key);
}

/**
 * Gives the first name and ticks the box, which is enough to create the account.
 */
async function fillInProfile(page: Page): Promise<void> {
  const profile = page.locator('#essentials');
  await profile.getByLabel('First name').fill('Ada');
  await profile.getByRole('checkbox').check();
  await profile.getByRole('button', { name: 'Create account' }).click();
}

test('a new patient answers the questions of a clinic by keyboard, and they come with the account', async ({
  page,
  control,
}) => {
  await openForm(page, 'first-visit');
  const form = page.locator('#before-login-form');
  await expect(form.getByRole('heading', { name: 'Welcome to Linden Clinic' })).toBeVisible();

  // The focus moves over the language and the sign-in to the first question. Its first answer, an emergency, leads to
  // help.
  await press(page, 'Tab', 'Tab', 'Tab', 'Space');
  await expect(form.getByRole('alert')).toContainText('Please call 112 now');
  await expect(form.getByRole('button', { name: 'Continue' })).toBeHidden();
  // The wait for the new window starts before the keys that open it.
  const opened = page.waitForEvent('popup');
  await press(page, 'Tab', 'Enter');
  const help = await opened;
  await expect(help.getByText("Please don't wait for an answer here. Call 112.")).toBeInViewport();
  await help.close();
  // Goes back to the first question and moves on to its next answer, "No". The warning must
  // disappear with it.
  await press(page, 'Shift+Tab', 'ArrowDown');
  await expect(form.getByText('Please call 112 now')).toBeHidden();

  // Space picks the first answer of the second question and the right arrow changes it to "So-so".
  // Enter then sends the form too early, to bring out the messages about missing answers.
  await press(page, 'Tab', 'Space', 'ArrowRight', 'Tab', 'Enter');
  const reason = form.getByLabel('What brings you to us?');
  await expect(reason).toBeFocused();
  await expect(form.getByText('Please answer this question')).toHaveCount(2);
  // The spaces around the text must be gone in the answer that is sent.
  await page.keyboard.type(' A cough ');
  await press(page, 'Tab');
  // February has no 31st day, so this date must be refused although its form is right.
  await page.keyboard.type('31.2.2024');
  await press(page, 'Tab');
  await page.keyboard.type('Worse at night.');
  // Ticks an allergy and diabetes, then moves on to the question about the allergy. The Enter at
  // the beginning must leave no line break in the story, which is expected as "Worse at night.".
  await press(page, 'Enter', 'Tab', 'Space', 'Tab', 'Tab', 'Space', 'Tab', 'Tab');
  await expect(form.getByLabel('What are you allergic to?')).toBeFocused();
  await page.keyboard.type('Nuts');
  await press(page, 'Tab');
  // JavaScript would read "1e2" as the number 100, but it must not pass as a height. The comma in
  // the weight below is accepted and becomes 72.5.
  await page.keyboard.type('1e2');
  await press(page, 'Tab');
  await page.keyboard.type('72,5');
  await press(page, 'Tab');
  // Typing the beginning of an option selects it, here "Public health insurance".
  await page.keyboard.type('Pub');
  await press(page, 'Tab', 'Enter');

  // Both the date and the height are wrong. The focus goes to the first of them, and to the height
  // only after the date has been mended and Enter pressed again.
  await expect(form.getByLabel('When did it begin?')).toBeFocused();
  await expect(form.getByText('Please enter a date as DD.MM.YYYY')).toBeVisible();
  await page.keyboard.press('ControlOrMeta+A');
  // Spaces and missing zeros are accepted: "1 3 2024" is sent as "01.03.2024". In the same way,
  // "0168" becomes 168.
  await page.keyboard.type('1 3 2024');
  await page.keyboard.press('Enter');
  await expect(form.getByLabel('Height in cm')).toBeFocused();
  await page.keyboard.press('ControlOrMeta+A');
  await page.keyboard.type('0168');
  await page.keyboard.press('Enter');

  await beginAccount(page, control);
  // Has to be set up before the profile is sent, because the registration follows at once.
  const registration = page.waitForRequest('**/registerNewProfile');
  await fillInProfile(page);
  const [sent] = (await registration).postDataJSON().loginForms;
  expect(sent).toMatchObject({ id: 'first-visit', type: 'beforeLogin' });
  const answers = sent.answers.map(({ id, a, answerData }: Record<string, unknown>) => [id, a, answerData]);
  // Each answer has the id of its question, the text a person reads and the value for programs.
  // Months count from 0 in Date, so the 2 stands for March. The order is that of the questions.
  expect(answers).toEqual([
    ['emergency', 'No', 'no'],
    ['feeling', 'So-so', ['fair']],
    ['reason', 'A cough', 'A cough'],
    ['since', '01.03.2024', { date: new Date(2024, 2, 1).toISOString() }],
    ['story', 'Worse at night.', 'Worse at night.'],
    ['illnesses', 'An allergy, Diabetes', ['allergy', 'diabetes']],
    ['allergy', 'Nuts', 'Nuts'],
    ['height', '168', 168],
    ['weight', '72.5', 72.5],
    ['insurance', 'Public health insurance', 'public'],
  ]);
  await expectHome(page);
});

test.describe('on one size', () => {
  test.skip(({ isMobile }) => !isMobile, 'the size of the page makes no difference');

  test('who passes a required form by is asked again, and goes on where the account was begun', async ({
    page,
    control,
  }) => {
    await openForm(page, 'first-visit');
    const form = page.locator('#before-login-form');
    // Passes the form by without an answer. After the new email address, the required questions
    // come up all the same.
    await form.getByRole('button', { name: 'Sign in' }).click();
    const email = newAddress();
    await enterNewEmail(page, email);
    // Answers just three questions. That Continue then works shows that the rest may stay empty.
    await form.getByRole('radio', { name: 'No' }).check();
    await form.getByLabel('What brings you to us?').fill('A cough');
    await form.getByLabel('How are you insured?').selectOption('I pay myself');
    await form.getByRole('button', { name: 'Continue' }).click();
    // The address typed before the form must not be asked for again.
    await expect(page.locator('#sign-up').getByLabel('Continue with email')).toHaveValue(email);
    await page.locator('#sign-up').getByRole('button', { name: 'Continue', exact: true }).click();
    await proveEmail(page, control, email);
    await expect(page.getByLabel('Repeat password')).toBeVisible();

    // The answers must still be known after a reload, because a phone may close the page meanwhile.
    await page.reload();
    await form.getByRole('button', { name: 'Sign in' }).click();
    // Another new address leads straight to the code this time, since the answers are still
    // stored.
    await enterNewEmail(page, newAddress());
    await expect(page.getByLabel('Enter verification code')).toBeVisible();
  });

  test('a form that is half filled in survives a reload and another language', async ({ page }) => {
    await openForm(page, 'first-visit');
    await page.getByLabel('What brings you to us?').fill('A cough');
    await page.getByRole('checkbox', { name: 'Asthma' }).check();
    const feeling = page.getByRole('radio', { name: 'Well', exact: true });
    await feeling.check();
    await page.reload();
    await expect(page.getByLabel('What brings you to us?')).toHaveValue('A cough');
    // This question is optional, so its answer can be removed again.
    await feeling.press('Space');
    await expect(feeling).not.toBeChecked();
    // Checks the same with the mouse: a click on the chosen answer takes it back, which a plain
    // radio button wouldn't do.
    await feeling.check();
    await feeling.click();
    await expect(feeling).not.toBeChecked();

    await page.getByRole('button', { name: 'Change language' }).click();
    await page.getByRole('radio', { name: 'Deutsch' }).click();
    await expect(page.getByRole('heading', { name: 'Willkommen in der Lindenklinik' })).toBeVisible();
    await expect(page.getByText('TT.MM.JJJJ')).toBeVisible();
    // What was typed stays as it is, and choices must hold although their labels change. The
    // answer taken back before must not return with the new language.
    await expect(page.getByLabel('Was führt Sie zu uns?')).toHaveValue('A cough');
    await expect(page.getByRole('checkbox', { name: 'Asthma' })).toBeChecked();
    await expect(page.getByRole('radio', { name: 'Gut' })).not.toBeChecked();
  });

  test('a failed save keeps what was typed after the profile', async ({ page, control }) => {
    await openForm(page, 'wishes');
    await beginAccount(page, control);
    await fillInProfile(page);
    const form = page.locator('#after-essentials-form');
    await form.getByRole('radio', { name: 'By video' }).check();
    await form.getByRole('textbox').fill('I read slowly.');
    // Set up only now, so that the loss hits the registration and nothing that comes before it.
    await loseOnce(page, '**/registerNewProfile');
    await form.getByRole('button', { name: 'Save and continue' }).click();
    await expect(page.getByText(OFFLINE)).toBeVisible();
    await expect(form.getByRole('textbox')).toHaveValue('I read slowly.');
    // Created after the first attempt has failed, or it would catch that request instead of the
    // second.
    const registration = page.waitForRequest('**/registerNewProfile');
    await form.getByRole('button', { name: 'Save and continue' }).click();
    expect((await registration).postDataJSON().loginForms[0].answers).toHaveLength(2);
    await expectHome(page);
  });

  test('a form that nobody has to fill in can be skipped', async ({ page, control }) => {
    await openForm(page, 'wishes');
    await beginAccount(page, control);
    await fillInProfile(page);
    const registration = page.waitForRequest('**/registerNewProfile');
    await page.locator('#after-essentials-form').getByRole('button', { name: 'Skip' }).click();
    // Skipping still registers the patient, but with an empty list instead of a form without
    // answers.
    expect((await registration).postDataJSON().loginForms).toEqual([]);
    await expectHome(page);
  });
});
