/*
 * Keeps the first screen light and the next steps quick, by measuring in the browser what really
 * arrived. The first two tests add up the kilobytes that came before the page announced its first
 * screen. The third counts files on a slowed line, once when the list of conversations is there
 * and once more when one of them is open.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './support/fixtures';

test.skip(({ isMobile }) => isMobile, 'The size of the page makes no difference.');

// An init script runs before the scripts of the page, so the listener is in place when the event
// comes. The mark it leaves is the point in time up to which `expectAtMost` counts.
test.beforeEach(({ page }) =>
  page.addInitScript(() => addEventListener('bodyDisplay', () => performance.mark('first screen'))),
);

/** Expects that at most `budget` KB arrive before the first screen of a new visitor: page, scripts, styles, fonts,
 *  pictures and records. */
async function expectAtMost(budget: number, page: Page) {
  await page.waitForFunction(() => performance.getEntriesByName('first screen').length);
  const bytes = await page.evaluate(() => {
    const seen = performance.getEntriesByName('first screen')[0]!.startTime;
    const files = [...performance.getEntriesByType('navigation'), ...performance.getEntriesByType('resource')];
    // An entry without an end is still loading, and one that ended after the mark did not delay
    // the first screen. Neither counts. `transferSize` is the size on the wire, compressed and
    // with headers, and is 0 for a file from the cache.
    return (files as PerformanceResourceTiming[])
      .filter(({ responseEnd }) => responseEnd > 0 && responseEnd <= seen)
      .reduce((sum, { transferSize }) => sum + transferSize, 0);
  });
  const weight = Math.round(bytes / 1024);
  console.log(`${weight} KB of at most ${budget} KB arrived before the first screen`);
  // A lower limit as well, since a measurement that missed the files would otherwise pass as a
  // very light page.
  expect(weight).toBeGreaterThan(100);
  expect(weight).toBeLessThanOrEqual(budget);
}

// In Bulgarian, because its letters need a second font.
test('the home page is light', async ({ page, openHome }) => {
  await openHome(page, { language: 'bg' });
  await expectAtMost(300, page);
});

test('the sign-in page is light', async ({ page }) => {
  await page.goto('m/login.bg.html');
  await expectAtMost(235, page);
});

test('on a slow line a section or a conversation that is pressed waits neither for many files nor for what is fetched ahead', async ({
  page,
  openHome,
}) => {
  // Throttling goes through the DevTools protocol, which Playwright offers for Chromium only.
  const browser = await page.context().newCDPSession(page);
  // In bytes per second: 250,000 are 2 Mbit/s. The latency below is in milliseconds.
  const speed = { downloadThroughput: 250_000, uploadThroughput: 250_000 };
  await browser.send('Network.emulateNetworkConditions', { offline: false, latency: 300, ...speed });
  await openHome(page);
  const countFiles = () => page.evaluate(() => performance.getEntriesByType('resource').length);
  await page.locator('#sectionTabStrip [data-section=messages]').click();
  const conversation = page.locator('#tabstrip-messages .thread-row').first();
  await expect(conversation).toBeVisible();
  // Taken once the list is visible, so `before` covers the home page and the section. With 100
  // files here and 140 at the first message, the conversation would account for 40.
  const before = await countFiles();
  await conversation.click();
  await expect(page.locator('#doctor-thread .message-block').first()).toBeVisible();
  const files = (await countFiles()) - before;
  console.log(`${before} files arrived before the list of messages, ${files} with a conversation`);
  expect(before).toBeLessThan(130);
  expect(files).toBeLessThan(70);
});
