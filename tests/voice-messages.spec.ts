/*
 * Checks recording, sending and playing voice messages in a conversation, with the microphone
 * watched along the way. The first two tests share `record`, which leaves a recording running; one
 * sends it over a failing line, the other walks away from it. The third needs no recording, as the
 * doctor's message is put into the conversation beforehand. `watchCalls` is set up before the page
 * opens, and `hasDeviceOn` is asked later whether the microphone is still on.
 */
import type { Page } from '@playwright/test';
import { hasDeviceOn, watchCalls } from './support/calls';
import { expect, test } from './support/fixtures';

test.skip(({ isMobile }) => !isMobile, 'Nothing of it depends on the size.');

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const bar = (page: Page) => page.getByRole('group', { name: 'Voice message', exact: true });

async function record(page: Page) {
  await page.getByRole('button', { name: /Dr\. Anna Weber/ }).click();
  await button(page, 'Voice message').click();
  await button(page, 'I got it').click();
  // A timer that has left 00:00 shows that the recording runs, so the tests go on with at least a
  // second of sound.
  await expect(bar(page).getByRole('timer')).not.toHaveText('00:00');
}

test('a voice message survives a broken line, arrives once and is heard while one writes', async ({
  control,
  openHome,
  page,
}) => {
  const countVoices = async () => (await control.records('message')).filter(({ audio }) => audio).length;
  const before = await countVoices();
  await watchCalls(page);
  await openHome(page, { hash: '#tabstrip-messages' });
  await record(page);
  expect(await hasDeviceOn(page)).toBe(true);

  // The first attempt is lost at `saveAudio`, before any message exists. The recording must stay
  // in the bar, ready for a second press of Send.
  await control.disturb('saveAudio', { drop: true });
  await bar(page).getByRole('button', { name: 'Send' }).click();
  await button(page, 'OK').click();
  await expect(bar(page).getByRole('status')).toHaveText('Not sent yet');
  expect(await hasDeviceOn(page)).toBe(false);

  // The service stores the message, but its reply is lost.
  await control.disturb('newMessage', { drop: true, after: true });
  await bar(page).getByRole('button', { name: 'Send' }).click();
  await expect(bar(page)).toBeHidden();
  // Exactly one more than before: if the lost reply led to a second message, the count would
  // become `before + 2`.
  await expect.poll(countVoices).toBe(before + 1);

  const message = page.getByRole('group', { name: 'Voice message, 8 seconds' }).last();
  await message.getByRole('button', { name: 'Play' }).click();
  await expect(message.getByRole('button', { name: 'Pause' })).toBeVisible();
  // Writing must not interrupt the sound, so the button still has to say Pause afterwards.
  await page.getByRole('textbox').fill('And it hurts');
  await expect(message.getByRole('button', { name: 'Pause' })).toBeVisible();
});

test('a step back turns the microphone off, and asks before it loses what was said', async ({ openHome, page }) => {
  await watchCalls(page);
  await openHome(page, { hash: '#tabstrip-messages' });
  await record(page);
  const reload = page.waitForEvent('dialog');
  // The timer lets `evaluate` return before the reload begins. Otherwise the call could hang on
  // the question that the page asks before it unloads.
  await page.evaluate(() => void setTimeout(() => location.reload()));
  // Dismissing the question keeps the page, and the recording with it, for the step back that
  // follows.
  await (await reload).dismiss();
  await page.goBack();
  await button(page, 'Stay').click();
  await expect(bar(page).getByRole('status')).toHaveText('Not sent yet');
  expect(await hasDeviceOn(page)).toBe(false);
  await bar(page).getByRole('button', { name: 'Delete' }).click();
  await expect(button(page, 'Voice message')).toBeFocused();
  // The second recording is given up with Leave, where the first one was kept with Stay. The
  // microphone must be off in both cases.
  await button(page, 'Voice message').click();
  await expect(bar(page)).toBeVisible();
  await page.goBack();
  await button(page, 'Leave').click();
  await expect(page.getByRole('heading', { level: 1, name: 'Messages' })).toBeVisible();
  expect(await hasDeviceOn(page)).toBe(false);
});

test('a voice message plays on while one reads elsewhere in the conversation', async ({ control, openHome, page }) => {
  // Enough messages that the newest one is far from the top of the conversation. The voice message
  // is added after them, so it is the last.
  await control.doctorWrites({ count: 80, isSilent: true });
  await control.doctorWrites({ kind: 'voice', isSilent: true });
  await openHome(page, { hash: '#tabstrip-messages' });
  await page.getByRole('button', { name: /Dr\. Anna Weber/ }).click();
  await button(page, 'Play').last().click();
  await expect(button(page, 'Pause')).toBeVisible();
  const player = page.locator('audio');
  await player.evaluate((audio: HTMLAudioElement) => {
    // Repeats the sound, so that it cannot end by itself before the checks are through.
    audio.loop = true;
  });
  await page.locator('.thread-messages').focus();
  await page.keyboard.press('Home');
  // At the top the message's button is no longer in the page at all, yet the player must go on.
  // Back at the end, the button must still control that same player.
  await expect(button(page, 'Pause')).toHaveCount(0);
  await expect(player).toHaveJSProperty('paused', false);
  await page.keyboard.press('End');
  await button(page, 'Pause').click();
  await expect(player).toHaveJSProperty('paused', true);
});
