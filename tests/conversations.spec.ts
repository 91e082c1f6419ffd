/*
 * Follows messages between the patient's page and the service: sending, receiving, drafts, unread
 * counts, lost connections, printing and layout. `control` plays the doctor, reads what the
 * service holds and disturbs chosen requests, so a disturbance is set before the action it is
 * meant to hit. Tests that depend on live delivery first wait for `control.listeners()`: at 1 or 2
 * the windows are listening, at 0 a message can reach the page only by a later read. Counts of
 * bubbles show that a text is neither lost nor doubled, and reloads show what the device has kept.
 */
import type { Locator, Page } from '@playwright/test';
import { Control } from './support/control';
import { expect, test } from './support/fixtures';
import { turnTab } from './support/tab';

const LIST = { hash: '#tabstrip-messages' };

const rows = (page: Page) => page.locator('#tabstrip-messages .thread-row');
const view = (page: Page) => page.locator('#doctor-thread .conversation');
/**
 * A string matches any part of a bubble and ignores case, so a count includes longer messages that
 * contain it. Numbered messages are therefore matched from their beginning with a pattern.
 */
const messages = (page: Page, text: string | RegExp): Locator =>
  view(page).locator('.bubble').filter({ hasText: text });
const sendButton = (page: Page) => view(page).getByRole('button', { name: 'Send', exact: true });
const box = (page: Page) => view(page).getByRole('textbox', { name: 'Type a message...' });

async function openFirst(page: Page) {
  await rows(page).first().click();
  await expect(box(page)).toBeVisible();
}

test('the patient writes, and the answer comes by itself, once and in order, also in a second window', async ({
  page,
  control,
  openHome,
}) => {
  await control.change({ answerTime: 600 });
  await openHome(page, LIST);
  await openFirst(page);
  // Both windows belong to one browser context and so share the storage and the signed-in user.
  const second = await page.context().newPage();
  await openHome(second, LIST);
  await openFirst(second);
  await box(page).fill('How long do I take the tablets?');
  await sendButton(page).click();
  for (const window of [page, second]) {
    await expect(messages(window, 'How long do I take the tablets?')).toHaveCount(1);
    const last = view(window).locator('.message').last();
    // The last message being the doctor's proves the order: the answer stands below the question.
    // The question is counted before and after it, because the arrival of the answer could bring
    // the question in a second time.
    await expect(last.locator('.is-theirs .bubble')).toBeVisible();
    await expect(messages(window, 'How long do I take the tablets?')).toHaveCount(1);
  }
  await expect(box(page)).toHaveValue('');
  await expect(view(page).getByText('Seen')).toBeVisible();
});

test('paper has all messages at once: Firefox waits for none', async ({ page, openHome, isMobile }) => {
  test.skip(isMobile, 'the same on every screen');
  await openHome(page, LIST);
  await rows(page).filter({ hasText: 'Anna Weber' }).first().click();
  await expect(page.locator('#doctor-thread [data-message]').last()).toBeVisible();
  const [before, atOnce, later] = await page.evaluate(async () => {
    const count = () => document.querySelectorAll('#doctor-thread [data-message]').length;
    const shown = count();
    // Listeners run before `dispatchEvent` returns, so the next count has just what was added at
    // once. Messages added in a later step would show up in the third count, 100 ms afterwards,
    // and make the two differ.
    dispatchEvent(new Event('beforeprint'));
    const printed = count();
    await new Promise((resolve) => setTimeout(resolve, 100));
    return [shown, printed, count()];
  });
  // Makes sure that messages were left out before printing. With a complete list from the start,
  // the next check would pass without proving anything.
  expect(before).toBeLessThan(later!);
  expect(atOnce).toBe(later);
});

test('from the first start on, a conversation says for whom it is', async ({ page, openHome, isMobile }) => {
  test.skip(!isMobile, 'the same on every screen');
  await openHome(page, LIST);
  const row = rows(page).filter({ hasText: 'Sofia Rossi' });
  // Checked before the conversation is opened, so the name can't depend on its messages having
  // been read.
  await expect(row).toContainText('Sofie Jensen');
  await row.click();
  await expect(view(page).getByLabel('Sofie Jensen')).toBeVisible();
});

test('a list of conversations that can’t be read says so, and comes by itself', async ({
  page,
  control,
  openHome,
  isMobile,
}) => {
  test.skip(!isMobile, 'the same on every screen');
  const list = '**/share/all*';
  // Answers each matching request with an error until the route is removed, however often the page
  // tries.
  await page.route(list, (route) => route.fulfill({ status: 502 }));
  await openHome(page, LIST);
  await expect(page.getByRole('alert')).toContainText('Server error occurred.');
  // An empty screen would tell the patient that there are no conversations, although nobody knows
  // that yet.
  await expect(page.locator('#messages-empty-screen')).toBeHidden();
  // There is no reload after this. The rows can appear only if the page asks again on its own, and
  // the alert must then go too.
  await page.unroute(list);
  await expect(rows(page).first()).toBeVisible();
  await expect(page.getByRole('alert')).toBeHidden();

  // If a list can't be refreshed, the page must try again and not keep the old list.
  await expect.poll(() => control.listeners()).toBe(1);
  await turnTab(page, 'hidden');
  // Without this wait the message could still arrive over the open connection, and the failing
  // reads below would prove nothing.
  await expect.poll(() => control.listeners()).toBe(0);
  await control.doctorWrites({ fields: { message: 'Your result is here' } });
  // The first two reads fail and the third gets through, so one retry is not enough to show the
  // new message.
  await control.disturb('share/where', { status: 503, times: 2 });
  await turnTab(page, 'visible');
  await expect(rows(page).first()).toContainText('Your result is here');
});

test('two answers of one wording arrive once each, though the line breaks and a gateway answers', async ({
  page,
  control,
  openHome,
}) => {
  await openHome(page, LIST);
  await openFirst(page);
  // The text reaches the service, but the reply is an error page that isn't even JSON. The page
  // has to find out that the text has arrived: one bubble and an empty box, without a second
  // press.
  await control.disturb('newMessage', { after: true, status: 502, body: '<html>Bad gateway</html>' });
  await box(page).fill('Not today');
  await sendButton(page).click();
  await expect(messages(page, 'Not today')).toHaveCount(1);
  await expect(box(page)).toHaveValue('');

  // This time the text is lost, and an equal one is already in the conversation. The page must not
  // take the earlier "Not today" for this one and empty the box. After the second press there are
  // two bubbles, one for each half of the test.
  await control.disturb('newMessage', { drop: true });
  await box(page).fill('Not today');
  await sendButton(page).click();
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  await expect(box(page)).toHaveValue('Not today');
  await sendButton(page).click();
  await expect(messages(page, 'Not today')).toHaveCount(2);
  await expect(box(page)).toHaveValue('');
});

test('a text that a page sent while it was closed arrives once, however soon it is sent again', async ({
  page,
  control,
  openHome,
}) => {
  await control.change({ answerTime: 0 });
  await openHome(page, LIST);
  await openFirst(page);
  await expect(messages(page, 'Your blood pressure log')).toBeVisible();
  // The reply is held back much longer than the test needs, so the page is reloaded without having
  // learned how the sending ended.
  await control.disturb('newMessage', { after: true, delay: 20_000 });
  await box(page).fill('Can I drive?');
  await sendButton(page).click();
  // The service must have the request before the reload, which could otherwise cancel it on its
  // way.
  await expect.poll(async () => (await control.received('newMessage')).length).toBe(1);
  await page.reload();
  await page.getByRole('button', { name: 'Messages' }).click();
  // Reading the messages takes a second, so "Send" is pressed while the page may not yet know that
  // its text has arrived.
  await control.disturb('message/where', { delay: 1000 });
  await rows(page).first().click();
  await expect(box(page)).toHaveValue('Can I drive?');
  await sendButton(page).click();
  await expect(box(page)).toHaveValue('');
  await expect(messages(page, 'Can I drive?')).toHaveCount(1);
  // Still the one request from before the reload: the second press was settled with the message
  // that had already arrived.
  expect(await control.received('newMessage')).toHaveLength(1);
});

test('a text that could not be sent stays, also over a reload, and goes out once at the next press', async ({
  page,
  control,
  openHome,
}) => {
  await openHome(page, LIST);
  await openFirst(page);
  await control.disturb('newMessage', { drop: true });
  await box(page).fill('My fever is back');
  const send = sendButton(page);
  // The second click comes while the first request may still be running and must not start
  // another.
  await send.dblclick();
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  await expect(box(page)).toHaveValue('My fever is back');
  await page.reload();
  await page.getByRole('button', { name: 'Messages' }).click();
  await rows(page).first().click();
  await expect(box(page)).toHaveValue('My fever is back');
  await send.dblclick();
  await expect(messages(page, 'My fever is back')).toHaveCount(1);
  await expect(box(page)).toHaveValue('');
  const sent = await control.received('newMessage');
  // One request for each double click: the first was dropped, the second got through. If each
  // click sent its own, there would be 4.
  expect(sent).toHaveLength(2);
});

test('the patient goes on writing while a message is on its way', async ({ page, control, openHome }) => {
  await openHome(page, LIST);
  await openFirst(page);
  await control.disturb('newMessage', { delay: 1500 });
  await box(page).fill('It hurts');
  await sendButton(page).click();
  await expect(view(page).getByText('Sending...')).toBeVisible();
  // Moves the cursor behind the text that is being sent, so the new words continue it.
  await box(page).press('End');
  await page.keyboard.type(' when I cough');
  await expect(messages(page, 'It hurts')).toHaveCount(1);
  await expect(box(page)).toHaveValue('when I cough');
});

test('what two windows show doesn’t depend on which of them reads first, and a draft belongs to who writes it', async ({
  page,
  control,
  openHome,
}) => {
  await openHome(page, LIST);
  await openFirst(page);
  const second = await page.context().newPage();
  await openHome(second, LIST);
  await openFirst(second);
  // Forces the order in which the windows read: the second one gets its messages only after the
  // first has shown the new one. If the first read used the news up for both, the second window
  // would miss it.
  await second.route('**/message/where/**', async (route) => {
    await expect(messages(page, 'To both')).toBeVisible();
    await route.continue();
  });
  // The second window has the same conversation open with an empty box. That emptiness must not
  // replace the draft of the first, which is checked after the reload.
  await box(page).fill('Not sent yet');
  // Both windows must be listening before the doctor writes, or one of them might get the message
  // by its first read instead.
  await expect.poll(() => control.listeners()).toBe(2);
  await control.doctorWrites({ fields: { message: 'To both' } });
  await expect(messages(second, 'To both')).toHaveCount(1);
  // Waits for the route to finish. The second window reads the messages once more, and the route would wait for a page
  // that is being reloaded.
  await second.unrouteAll({ behavior: 'wait' });
  await page.reload();
  await page.getByRole('button', { name: 'Messages' }).click();
  await rows(page).first().click();
  await expect(box(page)).toHaveValue('Not sent yet');
});

test('a message counts as seen once its conversation is in front again', async ({ page, control, openHome }) => {
  await openHome(page, LIST);
  await openFirst(page);
  await expect.poll(() => control.listeners()).toBe(1);
  // Opens another view over the conversation. The conversation stays open underneath, but the
  // patient can't see what arrives in it.
  await page.locator('#doctor-thread h1 button').click();
  await expect(view(page)).toBeHidden();
  await control.doctorWrites({ fields: { message: 'Meanwhile' } });
  // The row is not in sight now, so the test asks for its presence and not its visibility. It
  // shows that the page has received the message before the count is read.
  await expect(page.locator('.thread-row').filter({ hasText: 'Meanwhile' }).first()).toBeAttached();
  const unread = async () => (await control.records('share'))[0]!.associatedDoctor as { unreadMessages: number };
  // Read from the service and not from the page: a message that arrived out of sight must not have
  // been reported as seen.
  expect((await unread()).unreadMessages).toBe(1);
  // The first step back uncovers the conversation, which makes the message seen. The second leads
  // to the list, where no unread mark may be left.
  await page.goBack();
  await expect(messages(page, 'Meanwhile')).toBeVisible();
  await page.goBack();
  await expect(rows(page).first()).toContainText('Meanwhile');
  await expect(rows(page).locator('.unread')).toHaveCount(0);
});

test('whoever goes back before the answers come finds the new message unread, and what was sent not in the box', async ({
  page,
  control,
  openHome,
}) => {
  await control.change({ answerTime: 0 });
  await openHome(page, LIST);
  const first = rows(page).first();
  // Reads the number in the first row's mark. It needs a mark to be there and waits for one
  // otherwise.
  const unread = async () => Number.parseInt((await first.locator('.unread').textContent())!, 10);
  await expect(first).toContainText('Your blood pressure log');
  const before = await unread();
  await control.disturb('message/where', { delay: 1500 });
  // Begins to listen before the conversation is opened, so the response can't slip past.
  const answer = page.waitForResponse('**/message/where/**');
  await openFirst(page);
  await page.goBack();
  // Waits until the late answer is complete. It belongs to a conversation the patient has already
  // left and must not mark anything as seen.
  await (await answer).finished();
  await expect.poll(() => control.listeners()).toBe(1);
  await turnTab(page, 'hidden');
  await expect.poll(() => control.listeners()).toBe(0);
  await control.doctorWrites({ fields: { message: 'Is it better?' } });
  await turnTab(page, 'visible');
  await expect(first).toContainText('Is it better?');
  // Both parts count: the old unread messages were never shown and stay unread, and the new one is
  // added. With 2 before, 3 are expected.
  await expect.poll(unread).toBe(before + 1);

  // Now the conversation stays open until its messages are visible, so the unread count starts
  // from zero for the second half.
  await openFirst(page);
  await expect(messages(page, 'Is it better?')).toBeVisible();
  await control.disturb('newMessage', { delay: 1500 });
  await box(page).fill('Not yet');
  await sendButton(page).click();
  await page.goBack();
  // The patient's own text reaches the service after this message. The page must show it even before it has read this
  // message.
  await control.doctorWrites({ fields: { message: 'Can you sleep?' } });
  await expect(first).toContainText('Not yet');
  await control.disturb('message/where', { delay: 1000 });
  const next = page.waitForResponse('**/message/where/**');
  await openFirst(page);
  await expect(messages(page, 'Not yet')).toBeVisible();
  await page.goBack();
  // As above, the answer comes after the patient has left, so the doctor's message in it remains
  // unread.
  await (await next).finished();
  await control.doctorWrites({ fields: { message: 'Do you cough?' } });
  // The two are "Can you sleep?" and "Do you cough?". Everything earlier was seen when the
  // conversation was open, and the patient's own text doesn't count.
  await expect.poll(unread).toBe(2);
  await openFirst(page);
  await expect(messages(page, 'Not yet')).toHaveCount(1);
  await expect(box(page)).toHaveValue('');
});

test('after a day without a connection all is there, in order, and the place of reading is kept', async ({
  page,
  context,
  control,
  openHome,
}) => {
  await control.doctorWrites({ count: 60, fields: { message: 'Before' } });
  await openHome(page, LIST);
  await openFirst(page);
  await expect(messages(page, /^Before 60/)).toBeVisible();
  const place = messages(page, /^Before 44/);
  // The wheel acts on what is under the pointer, so the pointer has to be over the messages first.
  await view(page).locator('.thread-messages').hover();
  // Scrolls up in steps until message 44 is in sight. The short timeout makes a failed look lead
  // quickly to the next turn of the wheel.
  await expect(async () => {
    await page.mouse.wheel(0, -400);
    await expect(place).toBeInViewport({ timeout: 200 });
  }).toPass();
  const { y } = (await place.boundingBox())!;
  await context.setOffline(true);
  // Written while the page is offline, so it has to fetch the whole gap itself once the connection
  // is back.
  await control.doctorWrites({ count: 250, fields: { message: 'Overnight' } });
  await context.setOffline(false);
  await view(page).getByRole('button', { name: 'New message' }).waitFor();
  // The new messages go below the place of reading. The message may not move by 2 pixels or more,
  // which leaves room for fractions.
  expect(Math.abs((await place.boundingBox())!.y - y)).toBeLessThan(2);
  await view(page).getByRole('button', { name: 'New message' }).click();
  await expect(messages(page, /^Overnight 250/)).toBeInViewport();
  // The neighbour of the newest message is there once, so the end of the gap was neither cut nor
  // read twice.
  await expect(messages(page, /^Overnight 249/)).toHaveCount(1);
});

test('a tall window leaves out no message of a conversation that is opened again', async ({
  page,
  control,
  isMobile,
  openHome,
}) => {
  test.skip(!isMobile, 'The height is what matters.');
  // A window this tall shows many messages without scrolling, so nothing the patient does would
  // bring in those that were left out.
  await page.setViewportSize({ width: 390, height: 1700 });
  const share = (await control.records('share')).find((record) => JSON.stringify(record).includes('Rossi'));
  // The first record returned is the oldest of the 18 and thus stands highest. Its id finds the
  // message without relying on its text.
  const [oldest] = await control.doctorWrites({ shareId: share!._id, count: 18, isSilent: true });
  await openHome(page, LIST);
  const card = view(page).locator(`[data-message="${oldest!._id}"]`);
  for (let time = 0; time < 4; time++) {
    await rows(page).filter({ hasText: 'Rossi' }).click();
    await expect(card).toBeVisible();
    await page.goBack();
    // Waits for the card to go before the next round. Otherwise the old view could still satisfy
    // the check for visibility.
    await expect(card).toBeHidden();
  }
});

test('whatever a message holds, the conversation lives and nothing runs', async ({ page, control, openHome }) => {
  // Each entry strains a different part: markup and template syntax, a script address beside a
  // real link, a character that reverses the direction of writing with a word of 10,000 letters,
  // an unknown template, and a prescription whose medicines are a number instead of a list.
  const hostile = [
    { message: '<img src=x onerror="document.title = 1"> {{ 1 }}' },
    { message: 'javascript:alert(1) see https://clinic.example/a' },
    { message: `\u202Eevil ${'w'.repeat(10_000)}` },
    { message: 'Unknown', customMessageData: { messageTemplateId: 'app' } },
    { message: 'Broken', conclusionType: 'patientPrescription', conclusion: '{"prescription":{"medicines":3}}' },
  ];
  for (const fields of hostile) await control.doctorWrites({ fields });
  await openHome(page, LIST);
  await openFirst(page);
  await expect(messages(page, '<img src=x')).toBeVisible();
  // The check needs exactly one link in the bubble, so the script address must have stayed plain
  // text.
  await expect(messages(page, 'javascript:alert(1)').getByRole('link')).toHaveText('https://clinic.example/a');
  await expect(messages(page, 'Unknown')).toBeVisible();
  await expect(view(page).getByText('Broken').first()).toBeVisible();
  // Anything above 0 means that the content is wider than its frame, as it would be if the long
  // word didn't break.
  const width = await view(page).evaluate((element) => element.scrollWidth - element.clientWidth);
  expect(width).toBe(0);
  await box(page).fill('Still here');
  await sendButton(page).click();
  await expect(messages(page, 'Still here')).toBeVisible();
});

test('who signs in next on the device sees nothing of the user before', async ({
  page,
  baseURL,
  control,
  openHome,
}) => {
  await control.doctorWrites({ fields: { message: 'Your result is positive' } });
  await openHome(page, LIST);
  await openFirst(page);
  await expect(messages(page, 'Your result is positive')).toBeVisible();
  await box(page).fill('Please tell nobody');
  // Takes the whole storage as one string, so the draft is found under whatever key it is kept.
  const kept = () => page.evaluate(() => JSON.stringify({ ...localStorage }));
  // The draft must be on the device before the user changes. If it had never been saved, the last
  // check would pass without proving anything.
  await expect.poll(kept).toContain('Please tell nobody');
  // Starts a second user at the same origin. The page and its storage stay the same, so whatever
  // the first user left there is within reach.
  const next = await Control.start(new URL(baseURL!).origin);
  await page.goto(next.openAddress(page.url().includes('desktop') ? '/m/?desktop=1' : '/m/'));
  await page.getByRole('button', { name: 'Messages' }).click();
  await openFirst(page);
  await expect(box(page)).toHaveValue('');
  await expect(page.getByText('Your result is positive')).toBeHidden();
  expect(await kept()).not.toContain('Please tell nobody');
});

test('the list beside a conversation keeps its place, and who chooses another one can write at once', async ({
  isMobile,
  page,
  openHome,
}) => {
  test.skip(isMobile, 'a phone has no room for it');
  // So low that the list doesn't fit and has to scroll to reach the row that is pressed.
  await page.setViewportSize({ width: 1280, height: 420 });
  await openHome(page, LIST);
  await openFirst(page);
  const beside = page.getByRole('complementary', { name: 'Messages' });
  await beside.getByRole('button', { name: /Dr\. Sofia Rossi/ }).click();
  await expect(view(page).getByText('In March. I will send a reminder.')).toBeVisible();
  await expect(box(page)).toBeFocused();
  // If choosing a conversation built the list anew, it would be back at the top with a position of
  // 0.
  expect(await beside.evaluate((list) => list.scrollTop)).toBeGreaterThan(0);
  await beside.getByRole('button', { name: /Our care team/ }).press('Enter');
  await expect(messages(page, 'We will go through the new results')).toBeVisible();
  await expect(box(page)).toBeFocused();

  await page.goBack();
  await expect(view(page)).toBeHidden();
  await rows(page).first().click();
  await expect(messages(page, 'Your blood pressure log looks good.')).toBeVisible();
  await expect(box(page)).toBeFocused();
  // Expects a single marked entry: the mark must have moved along from the conversation that was
  // open before.
  await expect(beside.locator('[aria-current]')).toHaveText(/Dr\. Anna Weber/);
});

test('a long message has the whole width, and "Send" stays in sight at every height', async ({
  isMobile,
  page,
  openHome,
}) => {
  test.skip(isMobile, 'the same form on every screen');
  await page.setViewportSize({ width: 390, height: 844 });
  await openHome(page, LIST);
  await openFirst(page);
  const sizeOf = async (part: Locator) => (await part.boundingBox())!;
  await box(page).fill('Thank you');
  // Measured with a short text as the reference. The same box must be more than half as wide again
  // once the text is long.
  const { width: short } = await sizeOf(box(page));
  await box(page).fill('Since yesterday evening I have had heartburn after each meal. '.repeat(20));
  expect((await sizeOf(box(page))).width).toBeGreaterThan(short * 1.5);
  for (const [width, height] of [
    [256, 160],
    [427, 267],
    [844, 190],
    [360, 300],
    [390, 480],
  ] as const) {
    await page.setViewportSize({ width, height });
    const { y, height: high } = await sizeOf(sendButton(page));
    // The lower edge of the button must lie inside the window. At 844x190, a button that begins at
    // 150 may be at most 40 high.
    expect(y + high, `${width}x${height}`).toBeLessThanOrEqual(height);
    expect((await sizeOf(box(page))).height, `a line at ${width}x${height}`).toBeGreaterThan(20);
  }
  // Doubles the root font size, as a reader with large text would have it, on top of the last
  // window size.
  await page.evaluate(() => {
    document.documentElement.style.fontSize = '200%';
  });
  await expect(sendButton(page)).toBeInViewport({ ratio: 1 });
  await sendButton(page).click();
  await expect(box(page)).toHaveValue('');
  // The form must return to its short shape with the empty box, or the next message would begin in
  // the wide one.
  await expect(view(page).locator('.thread-form')).not.toHaveClass(/is-long/);
});

test('with its doctor a conversation leaves the list, also where nothing else was opened before', async ({
  page,
  openHome,
}) => {
  // Starts on another tab, so the list of messages is first opened by the next press and not by
  // the address.
  await openHome(page, { hash: '#tabstrip-search' });
  await page.locator('#open-messages').click();
  const row = rows(page).filter({ hasText: 'Dr. Ivan Petrov' });
  await row.click();
  await page.locator('#doctor-thread h1 button').click();
  await page.getByRole('button', { name: 'Delete', exact: true }).click();
  await page.getByRole('dialog', { name: 'Delete' }).getByRole('button').first().click();
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  // Waits for a drawn list first. While it is still empty, a count of 0 would hold for the wrong
  // reason.
  await expect(rows(page).first()).toBeVisible();
  await expect(row).toHaveCount(0);
});

test('older messages come above, and what one reads stays where it is', async ({
  page,
  control,
  isMobile,
  openHome,
}) => {
  test.skip(isMobile, 'the size of the page makes no difference');
  // The newest 100 are loaded at first, 51 to 150, so "Hello 51" is the topmost one and the other
  // 50 wait behind the button.
  await control.doctorWrites({ count: 150, isSilent: true });
  await openHome(page, LIST);
  await openFirst(page);
  const older = view(page).getByRole('button', { name: 'Load previous messages' });
  await older.scrollIntoViewIfNeeded();
  // First message that is loaded. The day above it disappears once older messages of that day are there, but the
  // message itself must not move.
  const read = messages(page, 'Hello 51');
  const place = async () => Math.round((await read.boundingBox())!.y);
  const before = await place();
  await older.click();
  await expect(older).toBeHidden();
  // Polls, because the position may be corrected a moment after the older messages have been put
  // in above.
  await expect.poll(place).toBe(before);
});
