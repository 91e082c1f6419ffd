/*
 * Takes the symptom chat through a whole interview from three starting points: the list of
 * conversations, a condition, and a thread with a doctor. The helpers drive the chat by the names
 * of its buttons, and each click waits until the bot offers that button, so the order of answers
 * must follow the order of the questions. The tests then look at the result, its summary or the
 * records that the service holds. The first and third tests run only on mobile, the second only on
 * desktop.
 */
import type { Page } from '@playwright/test';
import type { Share } from '../src/doctors';
import { Control } from './support/control';
import { expect, test } from './support/fixtures';
import { press, view } from './support/steps';

const CHAT = 'bot-openinig';
const THREAD = 'doctor-thread';

/** Pauses of the bot in milliseconds. They are shortened, because they would take most of the test's time. */
const PAUSES = [300, 500, 700, 1000];
// The script runs in every document before the page's own code, so the chat is already sped up
// when it loads, also after a reload.
test.beforeEach(({ page }) =>
  page.addInitScript((pauses) => {
    // Keeps the browser's function. Without this, the replacement below would call itself.
    const { setTimeout } = window;
    Object.assign(window, {
      // Only an exact match is shortened: 500 becomes 0, while 501 stays 501. Other timers
      // therefore keep their length.
      setTimeout: (work: () => void, time = 0) => setTimeout(work, pauses.includes(time) ? 0 : time),
    });
  }, PAUSES),
);

const answer = async (page: Page, ...buttons: string[]) => {
  for (const name of buttons) await view(page, CHAT).getByRole('button', { name, exact: true }).click();
};

/**
 * Expects the chat at the question that offers "Add symptom" and leaves it after the list of
 * symptoms is closed. The exact match keeps "Rash" from choosing a result with a longer name.
 */
async function addSymptom(page: Page, name: string) {
  await answer(page, 'Add symptom');
  await page.getByLabel('Search for a symptom...').fill(name);
  await page.getByRole('region', { name: 'Search results' }).getByText(name, { exact: true }).click();
  await answer(page, "I'm done adding");
}

/** Chooses "None of these" until the bot has no more questions. */
async function endInterview(page: Page, end: string) {
  const chat = view(page, CHAT);
  const none = chat.getByRole('button', { name: 'None of these' });
  const last = chat.getByRole('button', { name: end, exact: true });
  const said = chat.locator('.client');
  for (;;) {
    // Waits for whichever button comes first. The combined locator must match a single element, so
    // this also fails if both are shown.
    await expect(none.or(last)).toBeVisible();
    if (await last.isVisible()) return;
    // The count is taken before the press. With 4 answers in the chat, the loop goes on only at 5,
    // so it can't take the old question for the next one.
    const count = await said.count();
    await none.click();
    await expect(said).toHaveCount(count + 1);
  }
}

test('from the conversations: answers lead to a result that can be read about; a test that was left begins anew', async ({
  page,
  isMobile,
  openHome,
}) => {
  test.skip(!isMobile, 'the questions are the same on every screen');
  await openHome(page, { hash: '#tabstrip-messages' });
  await page.locator('#messages-chatbot').click();
  await answer(page, 'Myself');
  await addSymptom(page, 'Sneezing');
  await answer(page, 'No, proceed forward', 'One day to one week');
  await view(page, CHAT).getByLabel('Itchy eyes').check();

  // Going back during the interview asks first. "Stay" must keep the tick made above, which the
  // summary shows later.
  await page.goBack();
  await page.getByRole('alertdialog').getByRole('button', { name: 'Stay' }).click();
  await answer(page, 'Done', 'One day to one week');
  await endInterview(page, 'View results');
  await answer(page, 'View results');
  await press(page, 'bot-result', 'Your answers');
  await view(page, 'bot-result-summary').getByText('Itchy eyes', { exact: true }).click();
  // This duration was chosen twice, so the text can occur more than once, and a locator without
  // `last` could fail for matching several elements.
  await expect(view(page, 'bot-result-summary').getByText('One day to one week').last()).toBeVisible();
  await page.goBack();
  await view(page, 'bot-result').getByText('Hay fever').click();
  await expect(view(page, 'bot-result-detail')).toContainText('The nose takes pollen for a danger.');

  // Leaves the detail, the result and the chat. No question has to be answered this time, because
  // the interview is finished.
  await page.goBack();
  await page.goBack();
  await page.goBack();
  await page.locator('#messages-chatbot').click();
  // The first question must be there before the next check, since a chat that is still empty
  // contains no "Sneezing" either.
  await expect(view(page, CHAT).getByRole('button', { name: 'Myself' })).toBeVisible();
  await expect(view(page, CHAT).getByText('Sneezing')).toHaveCount(0);
});

test('a condition without a name can be checked, and one with a name can’t', async ({ baseURL, page, isMobile }) => {
  test.skip(isMobile, 'once is enough');
  // Starts with data of its own: one active condition with one symptom.
  const control = await Control.start(new URL(baseURL!).origin, { illnesses: { active: 1, symptoms: 1 } });
  const [condition] = await control.records('condition');
  const check = page.getByRole('button', { name: 'Symptoms through Vemora Chatbot' });
  await page.goto(control.openAddress('/m/?desktop=1#tabstrip-condition'));
  await press(page, 'tabstrip-condition-view', 'Check');
  // Shows that the menu is open. Otherwise the check for the hidden entry would also pass before
  // the menu appears.
  await expect(page.getByRole('button', { name: 'Medicine interactions' })).toBeVisible();
  await expect(check).toBeHidden();
  await control.changeRecord('condition', condition!._id, { name: '' });
  await page.reload();
  await press(page, 'tabstrip-condition-view', 'Check');
  await check.click();
  await answer(page, 'Myself');
  // The symptom comes from the condition, as this test never adds one in the chat.
  await expect(view(page, CHAT)).toContainText('Symptom 1');
});

test('in a conversation: after a long silence the assistant asks for a test, and the doctor gets it once', async ({
  page,
  control,
  isMobile,
  openHome,
}) => {
  test.skip(!isMobile, 'the cards are the same on every screen');
  const shares = (await control.records('share')) as unknown as (Share & { _id: string })[];
  const { _id: shareId, associatedDoctor } = shares.find((share) =>
    /Martin/.test(share.associatedDoctor?.doctorName ?? ''),
  )!;
  // 5 × 86,400,000 ms are five days, the silence after which the thread offers the test.
  const lastMessageDate = new Date(Date.now() - 5 * 86_400_000).toISOString();
  await control.changeRecord('share', shareId, {
    associatedDoctor: { ...associatedDoctor, doctorHasAssistant: true, lastMessageDate },
  });
  await openHome(page, { hash: '#tabstrip-messages' });
  await page
    .locator('#tabstrip-messages .thread-row')
    .filter({ hasText: /Martin/ })
    .click();
  const thread = view(page, THREAD);
  const box = thread.getByPlaceholder('Type a message...');
  // While the offer is open, the patient can start or skip the test but can't write.
  await expect(thread.getByRole('button', { name: 'Skip' })).toBeVisible();
  await expect(box).toBeHidden();

  await press(page, THREAD, 'Start test');
  await answer(page, 'Myself');
  await addSymptom(page, 'Rash');
  // The doctor writes in the middle of the interview. The message must be in the thread when the
  // patient returns.
  await control.doctorWrites({ shareId, fields: { message: 'Please send a picture.' } });
  await answer(page, 'No, proceed forward', 'Less than one day');
  await endInterview(page, 'Send');
  // The service stores the summary, but its reply is lost.
  await control.disturb('newMessage', { after: true, drop: true });
  await answer(page, 'Send');
  await expect(thread.getByText('Assistant Summary')).toBeVisible();
  await expect(thread.getByText('Please send a picture.', { exact: true })).toBeVisible();
  // The earlier offer stays in the thread, so one button is expected. A second offer would make it
  // two.
  await expect(thread.getByRole('button', { name: 'Start test' })).toHaveCount(1);
  await expect(box).toBeVisible();
  const messages = await control.records('message');
  // One stored summary shows that the lost reply hasn't led to a second copy.
  expect(messages.filter((message) => message.shareId === shareId && message.botData)).toHaveLength(1);

  // HTML in a summary must be shown as text.
  const name = { en: '<img src=x onerror="document.title = 1">' };
  // The same text serves as symptom, question and answer, hence the count of 3 in the opened
  // summary.
  const botData = { present: [{ name, details: [{ question: name, answer: { present: [name] } }] }] };
  await control.doctorWrites({ shareId, fields: { message: '', botData: botData as never } });
  await expect(thread.getByText(name.en)).toBeVisible();
  await thread.getByRole('button', { name: 'View', exact: true }).last().click();
  await view(page, 'bot-result-summary').getByText(name.en).first().click();
  await expect(view(page, 'bot-result-summary').getByText(name.en)).toHaveCount(3);
});
