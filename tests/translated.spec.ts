/*
 * Uses the application while every text node is replaced and marked with "°" at its end. A text
 * with the sign has gone through the translation, and one that the application changes afterwards
 * must still show its new value.
 */
import { expect, test } from './support/fixtures';
import { goBack, press, view } from './support/steps';
import { translatePage } from './support/translate-page';

test('a page that the browser translates shows the severity, the questions and the price of now', async ({
  context,
  isMobile,
  openHome,
  page,
}) => {
  test.skip(isMobile, 'the size of the page makes no difference');
  // Runs before the page's code, and its observer is never stopped, so views that open later are
  // translated too.
  await context.addInitScript(translatePage);
  await openHome(page, { hash: '#tabstrip-condition' });
  const severity = page.locator('#conditionSeverityButton');
  await severity.click();
  await page.getByRole('button', { name: 'Very High' }).click();
  // The whole text is compared, so neither the former severity nor a second sign may remain.
  await expect(severity).toHaveText('Very High°');

  /** Opens the question before a deletion, and cancels it. */
  const expectQuestion = async (id: string, question: string) => {
    // Cancelling keeps the symptom and its condition, which the following steps need. The question
    // is matched without "°", because the sign stands only at the end of a text.
    await press(page, id, 'More actions');
    await press(page, id, 'Delete°');
    const message = page.getByRole('alertdialog');
    await expect(message).toContainText(question);
    await message.getByRole('button', { name: 'Cancel' }).click();
  };
  await press(page, 'tabstrip-condition-view', 'Headache°');
  await expectQuestion('tabstrip-condition-symptom', 'delete this symptom');
  await goBack(page, 'tabstrip-condition-symptom');
  await expectQuestion('tabstrip-condition-view', 'delete this condition');

  await page.locator('#open-messages').click();
  await view(page, 'send-case-banner').click();
  await press(page, 'send-case-help', 'Continue');
  await press(page, 'select-patient', /Martha/);
  await view(page, 'select-specialty').getByText('Cardiology').click();
  await press(page, 'select-specialty', 'Start consultation');
  await press(page, 'additional-question-askingfor', 'Myself');
  await view(page, 'new-message').getByRole('textbox').fill('My heart beats fast');
  await press(page, 'new-message', 'Next');
  const pay = view(page, 'ask-payment').getByRole('button', { name: 'Pay with card' });
  // Starts at €21. "Urgent" raises it to €31, which must replace the old amount instead of
  // standing beside it.
  await expect(pay).toContainText('€21');
  await view(page, 'ask-payment').getByText('Urgent').click();
  // The amount must not be translated.
  await expect(pay).toHaveText('Pay with card° · €31');
});
