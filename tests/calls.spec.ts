/*
 * Runs video and audio calls between the patient's page and a doctor, and checks that media really
 * flow and that the devices are off afterwards. `watchCalls` comes before the application is
 * opened in each test. The doctor is then either a second page from `openDoctor` or the one of the
 * demo that answers by itself. Between the checks the tests disturb the call with lost
 * connections, reloads and other pages, and then expect the same media again.
 */
import type { Page } from '@playwright/test';
import { expectMedia, hasDeviceOn, openDoctor, watchCalls, watchLine, watchNetwork } from './support/calls';
import { expect, test } from './support/fixtures';
import { SIGN_IN_LINK } from './support/sign-in-page';

/** Slow, because two browsers create pictures and sound. */
test.slow();

/**
 * Checks the given pages at the same time, and fails as soon as one of them lacks its media.
 */
const bothHear = (...pages: Page[]) => Promise.all(pages.map((page) => expectMedia(page)));

test('a call from the conversation: both see and hear each other, also after the user was elsewhere, until the doctor ends it', async ({
  browser,
  control,
  openHome,
  page,
}) => {
  await watchCalls(page);
  await openHome(page, { hash: '#tabstrip-messages' });
  const [message] = await control.doctorWrites({ kind: 'call' });
  await page.locator('#tabstrip-messages .thread-row').filter({ hasText: 'Dr. Anna Weber' }).first().click();
  await page.locator('.join-call').getByRole('button', { name: 'Start video call' }).click();
  await expect(page.getByText('Waiting for the video call to start...')).toBeVisible();
  const { doctor } = await openDoctor(browser, message!);
  await bothHear(page, doctor);
  await expect(page.getByRole('timer')).toHaveText(/0\d:\d\d/);

  // With a bad connection, another doctor's message and the end of the call must still arrive: neither may wait for a
  // file or depend on a single request.
  await page.route('**/assets/**', (route) => route.abort());
  await control.disturb('share/one', { drop: true });
  // Takes a conversation other than that of the call, so that the message has to appear as a
  // notification over the running call.
  const { _id: shareId } = (await control.records('share')).find(({ _id }) => _id !== message!.shareId)!;
  await control.doctorWrites({ shareId, fields: { message: 'Please stop the new tablets today' } });
  await expect(page.locator('#message-notification-popup')).toContainText('Please stop the new tablets today');

  // Leaving the call's view for the chat must not end the call. The timer is there again after the
  // return.
  await page.getByRole('button', { name: 'Chat', exact: true }).click();
  await page.locator('.return-to-call').click();
  await expect(page.getByRole('timer')).toBeVisible();

  await doctor.getByRole('button', { name: 'End the call' }).click();
  await expect(page.getByText('You were in a video call').last()).toBeVisible();
  await expect(page.locator('#video-call')).toBeHidden();
  // The camera and the microphone must be released when the doctor ends the call, not just hidden
  // with its view.
  expect(await hasDeviceOn(page)).toBe(false);
});

test('a doctor of the demo who is asked for a call comes to it, and it ends with the patient', async ({
  control,
  isMobile,
  openHome,
  page,
}) => {
  test.skip(isMobile, 'The size of the page makes no difference.');
  await watchCalls(page);
  // Long enough to join: the doctor lets a call ring for twenty times this time.
  await control.change({ answerTime: 1000 });
  await openHome(page, { hash: '#tabstrip-messages' });
  await page.locator('#tabstrip-messages .thread-row').first().click();
  await page.getByRole('textbox', { name: 'Type a message...' }).fill('call');
  await page.keyboard.press('Enter');
  const join = page.locator('.join-call').getByRole('button', { name: 'Start video call' });
  await join.click();
  await expectMedia(page);
  // Reloading takes the patient out of the call without a goodbye. The conversation must still
  // offer to join, and the second attempt must work like the first.
  await page.reload();
  await join.click();
  await expectMedia(page);
  await page.getByRole('button', { name: 'Leave call' }).click();
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  await expect(page.getByText('You were in a video call').last()).toBeVisible();
  // Once the patient has left on purpose, the call is over and nothing may offer to join it.
  await expect(page.locator('.join-call')).toBeHidden();
});

for (const version of [1, 2] as const)
  test(`a call finds itself again after half a minute without a network, when the database stops, and when the doctor comes back, version ${version}`, async ({
    browser,
    control,
    isMobile,
    openHome,
    page,
  }) => {
    test.skip(!isMobile, 'The size of the page makes no difference.');
    // Installed before the application is opened, so that its timers run on the clock which is
    // moved forward below.
    await page.clock.install();
    await watchCalls(page);
    const line = await watchLine(page);
    const network = await watchNetwork(page);
    await openHome(page);
    const [message] = await control.doctorWrites({ kind: 'call', fields: { version }, isSilent: true });
    const { _id: messageId, shareId } = message!;
    const { doctor, line: doctorsLine } = await openDoctor(browser, message!);
    // This takes the place of the press on "Start video call". The application is in no
    // conversation when the call begins.
    await control.push({ type: 'message', shareId, messageId, acceptVideoCall: true });
    await bothHear(page, doctor);

    await line.cut();
    await network.cut();
    // The loss isn't noticed at once, so this waits longer than usual for the timer to disappear.
    await expect(page.getByRole('timer')).toBeHidden({ timeout: 30_000 });
    // Half a minute passes for the page without the test waiting for it. Whatever the page planned
    // for that time is due before the network returns.
    await page.clock.fastForward(30_000);
    await network.mend();
    line.mend();
    await bothHear(page, doctor);

    // This time the network stays and both sides lose only their line.
    await Promise.all([line.cut(), doctorsLine.cut()]);
    // Version 1 of signalling needs the database only at the beginning.
    if (version === 2) await expect(page.getByRole('timer')).toBeHidden();
    line.mend();
    doctorsLine.mend();
    await bothHear(page, doctor);

    // The doctor's page starts from nothing, so the patient's page has to accept a new connection
    // within the same call.
    await doctor.reload();
    await bothHear(page, doctor);

    // No conversation is open that could receive the end of the call, so the call itself must notice it.
    await doctor.getByRole('button', { name: 'End the call' }).click();
    await expect(page.locator('#video-call')).toBeHidden();
    // The devices must be off in this case too, where the call noticed its end by itself.
    expect(await hasDeviceOn(page)).toBe(false);
  });

test('a sign-in page beside it ends no call; when the doctor does, the page leaves', async ({
  browser,
  control,
  isMobile,
  openHome,
  page,
}) => {
  test.skip(isMobile, 'The size of the page makes no difference.');
  await watchCalls(page);
  await openHome(page);
  const [message] = await control.doctorWrites({ kind: 'audioCall', isSilent: true });
  const { _id: messageId, shareId } = message!;
  const { doctor } = await openDoctor(browser, message!);
  await control.push({ type: 'message', shareId, messageId, acceptVideoCall: true });
  await expectMedia(page, { hasPicture: false });
  // A page of the same context shares cookies and storage with the call, so opening the sign-in
  // there could affect it.
  const other = await page.context().newPage();
  await other.goto(SIGN_IN_LINK);
  await expect(other.getByRole('heading', { name: 'Welcome back!' })).toBeVisible();
  await Promise.all([page, doctor].map((one) => expectMedia(one, { hasPicture: false })));
  await doctor.getByRole('button', { name: 'End the call' }).click();
  // The page goes to the sign-in only now. The media were checked on both sides while the other
  // page was already open.
  await page.waitForURL(({ pathname }) => pathname === '/m-login/');
});

test('an audio call goes on until the patient leaves', async ({ browser, control, openHome, page }) => {
  await watchCalls(page);
  await openHome(page);
  const [message] = await control.doctorWrites({ kind: 'audioCall', isSilent: true });
  const { _id: messageId, shareId } = message!;
  const { doctor } = await openDoctor(browser, message!);
  await control.push({ type: 'message', shareId, messageId, acceptVideoCall: true });
  await expectMedia(page, { hasPicture: false });
  await expectMedia(doctor, { hasPicture: false });
  // An audio call has no picture to switch off, so the control for it must be missing.
  await expect(page.getByRole('button', { name: 'Disable video' })).toBeHidden();

  await page.getByRole('button', { name: 'Leave call' }).click();
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  await expect(page.locator('#video-call')).toBeHidden();
  expect(await hasDeviceOn(page)).toBe(false);
  // A function, so that each attempt of the poll asks the service anew.
  const updates = () => control.received('updateMessage');
  // The view may close before the service has received the update, so the test asks repeatedly
  // instead of once.
  await expect.poll(async () => (await updates()).length).toBeGreaterThan(0);
});
