import type { Browser } from '@playwright/test';
import { application } from '../support/addresses';
import { Control } from '../support/control';
import { expect, test } from '../support/fixtures';
import { median } from './beside-floor';
import { slowDown } from './old-phone';

/** Highest number of milliseconds until a specialty can be pressed. */
const GOAL = 6500;
const ROUNDS = 5;
/** Bad mobile connection: 400 kbit a second, and each reply takes 400 ms longer. */
const LINE = { offline: false, latency: 400, downloadThroughput: 50_000, uploadThroughput: 50_000 };

test.use({ baseURL: application.url, trace: 'off' });

/** Resolves with the milliseconds of a first visit, by a patient who is signed in but has no files of the application
 *  on the device yet. */
async function firstVisit(browser: Browser): Promise<number> {
  const control = await Control.start(new URL(application.url).origin);
  const page = await browser.newPage({ viewport: { width: 390, height: 844 } });
  // Signs in at an address that loads nothing else.
  await page.goto(control.openAddress('/m/icons/icon.svg'));
  const session = await page.context().newCDPSession(page);
  await session.send('Network.enable');
  await session.send('Network.emulateNetworkConditions', LINE);
  await slowDown(page);
  await page.goto('/m/?desktop=1#tabstrip-search', { waitUntil: 'commit' });
  // A tile must be on top to be pressed, because an overlay covers the page at first.
  const time = await page.waitForFunction(() => {
    const tiles = document.querySelectorAll('#tabstrip-search [aria-busy=false] button');
    const isOnTop = [...tiles].some((tile) => {
      const { left, top, width, height } = tile.getBoundingClientRect();
      return width > 0 && tile.contains(document.elementFromPoint(left + width / 2, top + height / 2));
    });
    return isOnTop && performance.now();
  });
  const milliseconds = (await time.jsonValue()) as number;
  await page.context().close();
  return milliseconds;
}

test('first visit on a slow line', async ({ browser }) => {
  test.setTimeout(240_000);
  const times: number[] = [];
  for (let round = 0; round < ROUNDS; round++) times.push(await firstVisit(browser));
  const time = median(times);
  console.log(
    `first visit on a slow line, until a specialty can be pressed: ${time.toFixed(0)} ms, at most ${GOAL} ms`,
  );
  expect(time).toBeLessThanOrEqual(GOAL);
});
