import type { Page } from '@playwright/test';
import { expect, test } from './support/fixtures';

/** KB that may arrive before the first screen of somebody who was never here. */
const BUDGET = 300;

test.skip(({ isMobile }) => isMobile, 'The size of the page makes no difference.');

test.beforeEach(({ page }) =>
  page.addInitScript(() => addEventListener('bodyDisplay', () => performance.mark('first screen'))),
);

/** Counts everything that has come over the wire by then: page, scripts, styles, fonts, pictures and records. */
async function expectLight(page: Page) {
  await page.waitForFunction(() => performance.getEntriesByName('first screen').length);
  const bytes = await page.evaluate(() => {
    const seen = performance.getEntriesByName('first screen')[0]!.startTime;
    const files = [...performance.getEntriesByType('navigation'), ...performance.getEntriesByType('resource')];
    return (files as PerformanceResourceTiming[])
      .filter(({ responseEnd }) => responseEnd > 0 && responseEnd <= seen)
      .reduce((sum, { transferSize }) => sum + transferSize, 0);
  });
  const weight = Math.round(bytes / 1024);
  console.log(`${weight} KB of at most ${BUDGET} KB arrived before the first screen`);
  expect(weight).toBeGreaterThan(100);
  expect(weight).toBeLessThanOrEqual(BUDGET);
}

// Its letters need a second font.
test('the home page is light, in Bulgarian too', async ({ page, openHome }) => {
  await openHome(page, { language: 'bg' });
  await expectLight(page);
});

test('the sign-in page is light', async ({ page }) => {
  await page.goto('m-login/');
  await expectLight(page);
});
