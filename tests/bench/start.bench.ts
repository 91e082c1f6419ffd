import type { Page } from '@playwright/test';
import { application } from '../support/addresses';
import { expect, test } from '../support/fixtures';

const GOAL = 800;
const STARTS = 9;

test.use({ baseURL: application.url, trace: 'off' });

/** Milliseconds from the page's address to its first screen. */
async function start(page: Page): Promise<number> {
  const browser = await page.context().newCDPSession(page);
  await browser.send('Emulation.setCPUThrottlingRate', { rate: 4 });
  await page.addInitScript(() => {
    // The overlay goes in one frame and the screen is seen in the next.
    addEventListener('bodyDisplay', () => requestAnimationFrame(() => setTimeout(() => performance.mark('seen'))));
  });
  await page.goto('m/?desktop=1', { waitUntil: 'commit' });
  await page.waitForFunction(() => performance.getEntriesByName('seen').length);
  return page.evaluate(() => performance.getEntriesByName('seen')[0]!.startTime);
}

test('cold start', async ({ page, context, openHome }) => {
  await openHome(page);
  await expect(page.locator('#app-starting')).toBeHidden();
  // The browser keeps the compiled scripts from the third visit on.
  for (let visit = 0; visit < 3; visit++) await page.reload({ waitUntil: 'networkidle' });
  await page.close();

  const times: number[] = [];
  for (let round = 0; round < STARTS; round++) {
    const next = await context.newPage();
    times.push(await start(next));
    await next.close();
  }
  // Whatever else the machine does only adds to it.
  const fastest = Math.min(...times);
  console.log(`cold start to the first screen: ${fastest.toFixed(0)} ms, at most ${GOAL} ms`);
  expect(fastest).toBeLessThanOrEqual(GOAL);
});
