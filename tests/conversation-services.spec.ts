/*
 * Plays through what a conversation shows besides plain messages: a rating, a doctor's absence,
 * the wait for a specialist and a request for a video. `control` puts the records and the doctor's
 * messages into the service, the page is then opened on its messages tab, and the test acts as the
 * patient. What was prepared before `openHome` must be there on the first load, while the waiting
 * case changes under an open page. Results are read from the page and, where it matters what has
 * reached the service, from its records and received requests.
 */
import { readFileSync } from 'node:fs';
import type { Page } from '@playwright/test';
import { expect, test } from './support/fixtures';

test.skip(({ isMobile }) => !isMobile, 'the cards are the same on every screen');

const clip = (part: string) => readFileSync(new URL(`../service/demo/files/clip/${part}`, import.meta.url));
/**
 * The buffer is joined in the order of the array, and the start must stay in front: segments can't
 * be played without the part that introduces them.
 */
const video = {
  name: 'walk.mp4',
  mimeType: 'video/mp4',
  buffer: Buffer.concat(['start.mp4', 'part0.m4s', 'part1.m4s'].map(clip)),
};

const view = (page: Page) => page.locator('#doctor-thread');
const box = (page: Page) => view(page).getByRole('textbox', { name: 'Type a message...' });

/**
 * Waits for the text box, so the steps that follow find a conversation that is ready for writing.
 */
async function openConversation(page: Page, name: RegExp) {
  await page.locator('#tabstrip-messages .thread-row').filter({ hasText: name }).first().click();
  await expect(box(page)).toBeVisible();
}

test('a diagnosis is rated; what could not be sent stays, and the stars are there in a new page', async ({
  page,
  control,
  openHome,
}) => {
  await control.doctorWrites({ kind: 'diagnosis', isSilent: true });
  await openHome(page, { hash: '#tabstrip-messages' });
  await openConversation(page, /Weber/);
  // `last` picks the newest card, in case the conversation already has one from this doctor. The
  // locator is bound to the question, so it stops matching once the card says "You rated" instead.
  const card = view(page).locator('.card-box').filter({ hasText: 'How would you rate Dr. Anna Weber?' }).last();
  await card.getByRole('radio', { name: '4 out of 5' }).click();
  const comment = card.getByRole('textbox', { name: 'Add comment...' });
  await comment.fill('Explained everything');
  // Set just before the press it must hit. The test never lifts it and expects the second press to
  // succeed, so it relies on one failure and no more.
  await control.disturb('giveRating', { status: 503 });
  await card.getByRole('button', { name: 'Submit' }).click();
  await page.getByRole('alertdialog').getByRole('button', { name: 'OK', exact: true }).click();
  await expect(comment).toHaveValue('Explained everything');
  await card.getByRole('button', { name: 'Submit' }).click();
  const rated = view(page).locator('.card-box').filter({ hasText: 'You rated Dr. Anna Weber' }).last();
  // The button that was pressed goes away with the form. Focus has to move to "Change", or a
  // keyboard user would lose their place.
  await expect(rated.getByRole('button', { name: 'Change' })).toBeFocused();

  await openHome(page, { hash: '#tabstrip-messages' });
  await openConversation(page, /Weber/);
  // Locators are looked up anew at each use, so `rated` also works in the newly opened page.
  await expect(rated.getByRole('img', { name: '4 out of 5' })).toBeVisible();
});

test('a doctor who is away: leaving the question sends nothing, and an urgent message says so', async ({
  page,
  control,
  openHome,
}) => {
  const [share] = await control.records('share');
  // 4.5 hours are chosen to show the rounding. By the time the question opens a little less is
  // left, say 4.49 hours: rounding to the nearest hour would give 4, and the expected text says 5.
  const doctorAwayMode = {
    untilDate: new Date(Date.now() + 4.5 * 3_600_000).toISOString(),
    receiveUrgentMessages: true,
    awayCustomText: 'At a congress until noon',
  };
  // The doctor's other fields go along, so the record stays whole even if the change replaces the
  // nested object.
  const associatedDoctor = { ...(share!.associatedDoctor as object), doctorAwayMode };
  await control.changeRecord('share', share!._id, { associatedDoctor });
  await openHome(page, { hash: '#tabstrip-messages' });
  await openConversation(page, /Weber/);
  await expect(view(page).getByText('At a congress until noon')).toBeVisible();
  await box(page).fill('It hurts again');
  const send = view(page).getByRole('button', { name: 'Send', exact: true });
  const question = page.getByRole('alertdialog', { name: 'Send message' });
  await send.click();
  await expect(question).toContainText('The specialist will be notified in about 5 hours.');
  await page.keyboard.press('Escape');
  await expect(question).toBeHidden();
  await expect(box(page)).toHaveValue('It hurts again');
  // Checked once, without polling. By now the question is closed and the text is back in the box,
  // so a request sent on Escape would be expected here.
  expect(await control.received('newMessage')).toEqual([]);

  await send.click();
  await question.getByRole('button', { name: 'Send as Urgent' }).click();
  await expect(view(page).locator('.bubble', { hasText: 'It hurts again' })).toContainText('Urgent');
});

test('a case waits for a specialist until one has taken it', async ({ page, control, openHome }) => {
  await openHome(page, { hash: '#tabstrip-messages' });
  await openConversation(page, /Requesting a specialist/);
  const waiting = view(page).getByText('Wait until one of our specialists is available');
  await expect(waiting).toBeVisible();
  const share = (await control.records('share')).find(({ isVemoraRequest }) => isVemoraRequest)!;
  // The status changes before the message is written. Whatever the page reads in response to that
  // message then already has the new status.
  await control.changeRecord('share', share._id, { requestStatus: 2 });
  await control.doctorWrites({ shareId: share._id, kind: 'taken' });
  await expect(view(page).getByText('has taken your case')).toBeVisible();
  await expect(waiting).toBeHidden();
});

test('a doctor asks for a video, and one press leads to it', async ({ page, control, openHome }) => {
  await control.doctorWrites({ kind: 'videoRequest', isSilent: true });
  await openHome(page, { hash: '#tabstrip-messages' });
  await openConversation(page, /Weber/);
  const answer = view(page).getByRole('button', { name: 'Send a video' });
  // A trial waits until the button can be pressed but doesn't press it. The wait for the file
  // chooser then begins with a button that is ready.
  await answer.click({ trial: true });
  // Must be set up before the press, because the chooser may open while the click is still
  // running. Awaiting it here would block the test for good.
  const chooser = page.waitForEvent('filechooser');
  await answer.click();
  await (await chooser).setFiles([video]);
  await page.getByRole('alertdialog').getByRole('button', { name: 'OK', exact: true }).click();
  await expect(answer).toBeHidden();
  const stored = async () =>
    (await control.records('message')).filter(({ systemMessageType }) => systemMessageType === 'VideoRequestMessage');
  // The records are read again at each attempt, since the page may hide the button before the
  // service has stored the answer. The last request is the one this test has written.
  await expect
    .poll(async () => (await stored()).at(-1))
    .toMatchObject({ customMessageData: { videoResponseSent: true } });
});
