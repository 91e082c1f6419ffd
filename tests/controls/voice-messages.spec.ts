/*
 * Records, sends and plays voice messages in the VoiceMessages bench. The first test sends a
 * recording and decodes the audio that the player then holds, so it needs a browser whose
 * microphone delivers sound. The others use messages that the bench already has: one is moved by
 * keyboard, one fails to play.
 */
import { expect, type Page, test } from '@playwright/test';
import { openBench, state } from '../support/workbench';

/** Resolves with the length and the volume of the recording in the player. */
const heard = (page: Page) =>
  page.evaluate(async () => {
    const file = await fetch(document.querySelector('audio')!.src);
    // The context only serves to decode and renders nothing. `loudest` is the highest sample of
    // the first channel, so silence gives 0.
    const sound = await new OfflineAudioContext(1, 1, 48_000).decodeAudioData(await file.arrayBuffer());
    const samples = sound.getChannelData(0);
    return { seconds: sound.duration, loudest: samples.reduce((most, sample) => Math.max(most, sample), 0) };
  });

test('what the microphone heard is in the message, from beginning to end', async ({ page }) => {
  await openBench(page, 'VoiceMessages');
  const bench = state(page, 'Record, send, hear');
  await bench.getByRole('button', { name: 'Voice message' }).click();
  const start = Date.now();
  await expect(bench.getByRole('timer')).toHaveText(/00:0[2-9]/);
  await expect(bench.getByRole('button', { name: 'Send' })).toBeFocused();
  await page.keyboard.press('Enter');
  // Runs from the click that starts the recording until Enter has sent it, and so bounds the
  // recording from above. The timer, which had reached 2 seconds, bounds it from below.
  const length = (Date.now() - start) / 1000;
  await bench.getByRole('button', { name: 'Play' }).click();
  const { loudest, seconds } = await heard(page);
  expect(loudest).toBeGreaterThan(0.05);
  expect(seconds).toBeGreaterThan(1.8);
  expect(seconds).toBeLessThan(length + 0.5);
});

test('a message is played and moved by keyboard, and a reader isn’t told each second', async ({ page }) => {
  await openBench(page, 'VoiceMessages');
  const message = page.getByRole('group', { name: 'Voice message, 1 minute, 5 seconds' });
  const place = message.getByRole('slider', { name: 'Position' });
  await message.getByRole('button', { name: 'Play' }).press('Enter');
  await page.keyboard.press('Tab');
  await expect(place).toBeFocused();
  // Remembered to show that playing moves the visible time but not the spoken one, which must
  // change once PageUp moves the position.
  const told = await place.getAttribute('aria-valuetext');
  await expect(message).toContainText(/00:0[1-9]/);
  await expect(place).toHaveAttribute('aria-valuetext', told!);
  for (let press = 0; press < 3; press++) await page.keyboard.press('PageUp');
  await expect(message).toContainText(/00:[2-5]\d/);
  await expect(place).not.toHaveAttribute('aria-valuetext', told!);
  await page.keyboard.press('Shift+Tab');
  await page.keyboard.press('Enter');
  await expect(message.getByRole('button', { name: 'Play' })).toBeFocused();
});

test('a message that can’t be played says so, and others can', async ({ page }) => {
  await openBench(page, 'VoiceMessages');
  // Listens before the click and isn't awaited yet, because the click is what brings up the
  // dialog.
  const says = page.waitForEvent('dialog').then(async (dialog) => {
    // Accepted at once, because the page is blocked as long as the dialog is open.
    await dialog.accept();
    return dialog.message();
  });
  await page.getByRole('group', { name: 'Voice message, 5 seconds' }).getByRole('button').click();
  expect(await says).toBe('The voice message could not be played. Please try again later.');
  const other = page.getByRole('group', { name: 'Voice message, 12 seconds' });
  await other.getByRole('button', { name: 'Play' }).click();
  await expect(other.getByRole('button', { name: 'Pause' })).toBeVisible();
});
