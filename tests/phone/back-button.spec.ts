/*
 * Presses Android's back button in many situations and checks what each press undoes. The first
 * test is one continuous walk in which each step starts from where the last press led, so steps
 * can't be moved or dropped singly. The others cover a message that fails after its thread has
 * been left, and the views of the sign-in page. In the first and the last, the page ends at
 * `about:blank`, which here stands for having left the application.
 */
import { phones } from '../support/addresses';
import { expect, test } from '../support/fixtures';
import { onPhone, startOnPhone } from '../support/phone-buttons';

test('Android’s back button closes what lies on top, then steps back, and leaves from a first screen', async ({
  control,
  page,
}) => {
  const pressBack = () => onPhone(page, 'pressBack');
  const openSection = (name: string) => page.locator(`#sectionTabStrip [data-section=${name}]`).click();
  const thread = page.locator('#doctor-thread');
  await startOnPhone(page, 'android', control);

  await openSection('messages');
  await page.getByText('Dr. Anna Weber').first().click();
  const sheet = page.getByRole('dialog');
  await thread.getByRole('button', { name: 'Upload from device' }).click();
  await expect(sheet).toBeVisible();
  // One press may undo only one layer: this one closes the sheet and leaves the thread open, and
  // the next one leaves the thread.
  await pressBack();
  await expect(sheet).toBeHidden();
  await expect(thread).toBeVisible();
  await pressBack();
  await expect(page.locator('#tabstrip-messages')).toBeVisible();

  await openSection('profile');
  await page.locator('#profile-images').click();
  await page.getByRole('button', { name: /Rash/ }).click();
  const picture = page.locator('#view-image');
  await expect(picture.getByRole('img')).toBeVisible();
  await pressBack();
  await expect(picture).toBeHidden();
  await pressBack();
  await page.getByRole('button', { name: 'Edit', exact: true }).click();
  const name = page.getByRole('textbox', { name: 'First name' });
  await name.fill('Marta');
  const question = page.getByRole('alertdialog', { name: 'Leave this page?' });
  // Typed text makes the button ask first. The first press raises the question, the second closes
  // it and keeps "Marta" in the field, and the third raises it again so that "Leave" can be
  // chosen.
  await pressBack();
  await expect(question).toBeVisible();
  await pressBack();
  await expect(question).toBeHidden();
  await expect(name).toHaveValue('Marta');
  await pressBack();
  await question.getByRole('button', { name: 'Leave' }).click();
  await expect(page.locator('#tabstrip-profile')).toBeVisible();
  // A notification opens this section, which has no tab.
  await onPhone(page, 'pressNotice', { type: 'treatmentReminder' });
  await expect(page.getByRole('heading', { name: 'Reminders' })).toBeVisible();
  // The section that the notice opened counts as a step of its own, so back returns to the profile
  // and doesn't leave the application yet.
  await pressBack();
  await expect(page.locator('#tabstrip-profile')).toBeVisible();
  await pressBack();
  await page.waitForURL('about:blank');
});

test('whoever is back at the list when a message fails reads to whom it wasn’t sent', async ({ control, page }) => {
  await startOnPhone(page, 'android', control);
  await page.locator('#sectionTabStrip [data-section=messages]').click();
  await page.getByText('Dr. Paul Martin').first().click();
  // The delay of 1000 ms gives the test time to press back before the message fails. The alert
  // then has to name the doctor, because the thread is no longer on the screen to show who was
  // meant.
  await control.disturb('newMessage', { delay: 1000, drop: true });
  const thread = page.locator('#doctor-thread');
  await thread.getByRole('textbox').fill('My fever is back');
  await thread.getByRole('button', { name: 'Send', exact: true }).click();
  await onPhone(page, 'pressBack');
  await expect(thread).toBeHidden();
  await expect(page.getByRole('alertdialog')).toContainText('Not sent: Dr. Paul Martin');
});

test('on the sign-in page it leads from view to view as well', async ({ page }) => {
  // Opens the address directly, since nobody may be signed in here.
  await page.goto(phones.android);
  await page.getByRole('button', { name: 'Create an account' }).click();
  await expect(page.locator('#login-main')).toBeHidden();
  await onPhone(page, 'pressBack');
  await expect(page.locator('#login-main')).toBeVisible();
  await onPhone(page, 'pressBack');
  await page.waitForURL('about:blank');
});
