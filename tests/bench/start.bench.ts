import type { BrowserContext, CDPSession, Page } from '@playwright/test';
import { application } from '../support/addresses';
import { expect, test } from '../support/fixtures';
import { slowDown } from './old-phone';

/** Highest ratio between the time of a start and its floor, the time for the same page as finished HTML. */
const GOAL = 1.8;
const STARTS = 25;

const HOME = 'm/?desktop=1';
const FLOOR = 'm/floor.html';

test.use({ baseURL: application.url, trace: 'off' });

/** Runs in the page. Returns its HTML with everything that the controls have drawn, but without scripts. */
function finishedPage(): string {
  const withShadows = [...document.querySelectorAll('*')].filter(({ shadowRoot }) => shadowRoot);
  for (const { shadowRoot } of withShadows)
    for (const sheet of shadowRoot!.adoptedStyleSheets) {
      const style = document.createElement('style');
      style.textContent = [...sheet.cssRules].map(({ cssText }) => cssText).join('\n');
      shadowRoot!.prepend(style);
    }
  for (const element of document.querySelectorAll('script, #app-starting, link[rel=modulepreload], meta[http-equiv]'))
    element.remove();
  const page = document.documentElement;
  const shadowRoots = withShadows.map(({ shadowRoot }) => shadowRoot!);
  const attributes = [...page.attributes].map(({ name, value }) => `${name}="${value}"`).join(' ');
  return `<!doctype html><html ${attributes}>${page.getHTML({ shadowRoots })}</html>`;
}

/** Replies to one address with this page. Unlike a route of Playwright, this leaves the browser's cache on. */
async function answer(browser: CDPSession, address: string, page: string): Promise<void> {
  browser.on('Fetch.requestPaused', ({ requestId }) =>
    browser.send('Fetch.fulfillRequest', {
      requestId,
      responseCode: 200,
      responseHeaders: [{ name: 'Content-Type', value: 'text/html; charset=utf-8' }],
      body: Buffer.from(page).toString('base64'),
    }),
  );
  await browser.send('Fetch.enable', { patterns: [{ urlPattern: `*${address}` }] });
}

/** Resolves with the milliseconds from opening an address to its first screen. With both the application and the floor,
 *  about 80 of them are for a script with which Playwright waits in the page. */
async function start(context: BrowserContext, address: string, sign: string, floor: string): Promise<number> {
  const page = await context.newPage();
  const browser = await context.newCDPSession(page);
  await answer(browser, FLOOR, floor);
  await slowDown(page);
  // The screen becomes visible in the frame after the event.
  await page.addInitScript((event) => {
    addEventListener(event, () => requestAnimationFrame(() => setTimeout(() => performance.mark('seen'))));
  }, sign);
  await page.goto(address, { waitUntil: 'commit' });
  await page.waitForFunction(() => performance.getEntriesByName('seen').length);
  const time = await page.evaluate(() => performance.getEntriesByName('seen')[0]!.startTime);
  await page.close();
  return time;
}

async function visit(page: Page, address: string): Promise<void> {
  // Visits the page three times, because the browser caches compiled scripts from the third visit on.
  for (let visit = 0; visit < 3; visit++) await page.goto(address, { waitUntil: 'networkidle' });
}

test('cold start', async ({ page, context, openHome }) => {
  test.setTimeout(240_000);
  await openHome(page);
  await expect(page.locator('#app-starting')).toBeHidden();
  await visit(page, HOME);
  const finished = await page.evaluate(finishedPage);
  await answer(await context.newCDPSession(page), FLOOR, finished);
  await visit(page, FLOOR);
  await expect(page.locator('#tabstrip-search')).toBeVisible();
  await page.close();

  const times: number[] = [];
  const floors: number[] = [];
  for (let round = 0; round < STARTS; round++) {
    times.push(await start(context, HOME, 'bodyDisplay', finished));
    floors.push(await start(context, FLOOR, 'load', finished));
  }
  // The fastest start counts, because other work on the machine only makes starts slower.
  const [time, least] = [Math.min(...times), Math.min(...floors)];
  const ratio = time / least;
  console.log(
    `cold start to the first screen: ${time.toFixed(0)} ms, ${ratio.toFixed(1)} times its floor of ${least.toFixed(0)} ms, at most ${GOAL} times`,
  );
  expect(ratio).toBeLessThanOrEqual(GOAL);
});
