/*
 * Follows what a doctor's conclusion lets the patient do in a conversation: send a prescription to
 * a pharmacy or by e-mail, read it offline, and answer a request for consent. In each test the
 * doctor's message is written before the application opens, so its card is the latest in the
 * conversation. The helpers rely on this, because they pick the last button of a name. Several
 * checks follow the keyboard focus through the forms.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './support/fixtures';

const thread = (page: Page) => page.locator('#doctor-thread');
/** Returns the button of this name on the latest card. */
const button = (page: Page, name: string) => thread(page).getByRole('button', { name, exact: true }).last();

/**
 * Waits for the text field, so that the conversation is open before a test looks for its latest
 * card.
 */
async function openConversation(page: Page) {
  await page.locator('#tabstrip-messages .thread-row').first().click();
  await thread(page).getByRole('textbox', { name: 'Type a message...' }).waitFor();
}

test.skip(({ isMobile }) => !isMobile, 'the size of the page makes no difference');

const LIST = { hash: '#tabstrip-messages' };

test('a prescription is sent to the pharmacy, which answers in a conversation of its own', async ({
  page,
  control,
  openHome,
}) => {
  await control.change({ answerTime: 300 });
  await control.doctorWrites({ kind: 'prescription' });
  await openHome(page, LIST);
  await openConversation(page);
  // The conversation already contains an older prescription.
  await expect(thread(page).getByRole('button', { name: 'Send to pharmacy' })).toHaveCount(2);
  // Of the two buttons, the helper takes the last, which belongs to the prescription written
  // above.
  await button(page, 'Send to pharmacy').click();
  await page.locator('#pharmacy-help').getByRole('button', { name: 'Continue' }).click();
  const form = page.locator('#send-to-pharmacy');
  await form.getByLabel('Identification with:').selectOption('Passport');
  await form.getByLabel('Passport No.').fill('P123');
  await form.getByLabel('City').fill('Sofia');
  await form.getByRole('button', { name: 'Send', exact: true }).last().click();
  await expect(thread(page).locator('.message').getByText('We have everything in stock')).toBeVisible();
  await expect(thread(page).getByText('Candesartan 8 mg')).toBeVisible();

  // The next form must already contain the same data.
  await button(page, 'View prescription').click();
  await page.locator('#prescription').getByRole('button', { name: 'Send to email' }).click();
  // Another form than the one filled in before, yet it starts with the number entered there.
  await expect(page.locator('#get-prescription').getByLabel('Passport No.')).toHaveValue('P123');
});

test('a prescription is sent by e-mail as soon as the entries are right', async ({ page, control, openHome }) => {
  await control.doctorWrites({ kind: 'diagnosis' });
  await openHome(page, LIST);
  await openConversation(page);
  await button(page, 'View diagnosis').click();
  await page.locator('#diagnosis-preview').getByRole('button', { name: 'View prescription' }).click();
  const prescription = page.locator('#prescription');
  await prescription.getByRole('button', { name: 'Send to email' }).click();
  const form = page.locator('#get-prescription');
  await form.getByLabel('Send to email').fill('martha@example.com');
  // The address is right but the personal number is missing, so Enter must lead to that field
  // instead of sending.
  await form.getByLabel('Send to email').press('Enter');
  await expect(form.getByLabel('Personal No.')).toBeFocused();
  // Types into whatever has the focus. The entry succeeds only because the form has moved the
  // focus to the number.
  await page.keyboard.type('8402291234');
  await page.keyboard.press('Enter');
  await expect(page.getByText('Prescription sent to martha@example.com')).toBeVisible();
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  // Being in the document isn't enough: after the message the prescription must be in front of the
  // patient again.
  await expect(prescription.getByText('Candesartan 8 mg')).toBeInViewport();
});

test('in a pharmacy without a connection the prescription can be read', async ({
  page,
  context,
  control,
  openHome,
}) => {
  await control.doctorWrites({ kind: 'prescription' });
  // Listens before the application opens. The script of the prescription's screen has to be loaded
  // before anybody presses the button, since it can't be fetched in the pharmacy.
  const screen = page.waitForEvent('requestfinished', (request) => /\/PrescriptionScreen-.*\.js/.test(request.url()));
  await openHome(page, LIST);
  await openConversation(page);
  // Without this the connection could be cut while the script is still on its way.
  await screen;
  await context.setOffline(true);
  await button(page, 'View prescription').click();
  await expect(page.locator('#prescription').getByText('one tablet in the morning, with water')).toBeVisible();
});

test('the patient agrees to a referral, and finds the other doctor', async ({ page, control, openHome }) => {
  await control.change({ answerTime: 300 });
  await control.doctorWrites({ kind: 'consent' });
  await openHome(page, LIST);
  await openConversation(page);
  await button(page, 'Decline').click();
  await expect(thread(page).getByLabel('Enter a reason for decline')).toBeFocused();
  await button(page, 'Cancel').click();
  // Whoever cancels returns to the button that opened the field, and can go on by keyboard from
  // there.
  await expect(button(page, 'Decline')).toBeFocused();
  await button(page, 'Accept').press('Enter');
  // The answer takes the focus after the press, so the keyboard user doesn't lose the place.
  await expect(thread(page).getByText('Accepted')).toBeFocused();
  await button(page, 'View').click();
  await expect(button(page, 'Book an appointment')).toBeVisible();
});
