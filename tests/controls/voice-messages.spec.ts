import { expect, test } from '@playwright/test';
import { findQuickChromium } from '../../build/browsers.mjs';
import { openBench, state } from '../support/workbench';

// It beeps once a second.
const fakeMicrophone = ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'];
test.use({ launchOptions: { executablePath: findQuickChromium(), args: fakeMicrophone } });

test('what was said can be sent and heard', async ({ page }) => {
  page.on('console', (m) => console.log(m.text()));
  page.on('pageerror', (m) => console.log(m));
  await openBench(page, 'VoiceMessages');
  const bench = state(page, 'Record, send, hear');
  await bench.getByRole('button', { name: 'Voice message' }).click();
  await expect(bench.getByRole('timer')).toHaveText('00:02');
  await page.screenshot({ path: '/tmp/v1.png' });
  await bench.getByRole('button', { name: 'Send' }).click();
  const message = bench.getByRole('group', { name: 'Voice message, 2 seconds' });
  await message.getByRole('button', { name: 'Play' }).click();
  await expect(message.getByRole('button', { name: 'Pause' })).toBeVisible();
  await page.waitForTimeout(700);
  await page.screenshot({ path: '/tmp/v2.png' });
  await expect(message.getByRole('button', { name: 'Play' })).toBeVisible();
});
