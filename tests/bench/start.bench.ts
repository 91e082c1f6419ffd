import type { BrowserContext, CDPSession, Page } from '@playwright/test';
import { application } from '../support/addresses';
import { expect, test } from '../support/fixtures';
import { slowDown } from './old-phone';

/** how much longer than its floor a start may take */
const GOAL = 1.8;
const STARTS = 25;

const HOME = 'm/?desktop=1';
const FLOOR = 'm/floor.html';

test.use({ baseURL: application.url, trace: 'off' });

/** The page as it stands, with all that its controls have drawn, and without its scripts. */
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

/** Answers one address itself. The browser goes on using its cache, which a route of the test would turn off. */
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

/** Milliseconds from the page's address to its first screen, the floor's as well. Some 80 of them are a script with which
 *  Playwright waits in the page. */
async function start(context: BrowserContext, address: string, sign: string, floor: string): Promise<number> {
  const page = await context.newPage();
  const browser = await context.newCDPSession(page);
  await answer(browser, FLOOR, floor);
  await slowDown(page);
  // The screen is seen in the frame after the one that brings it.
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
  // The browser keeps the compiled scripts from the third visit on.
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
  // Whatever else the machine does only adds to it.
  const [time, least] = [Math.min(...times), Math.min(...floors)];
  const ratio = time / least;
  console.log(
    `cold start to the first screen: ${time.toFixed(0)} ms, ${ratio.toFixed(1)} times its floor of ${least.toFixed(0)} ms, at most ${GOAL} times`,
  );
  expect(ratio).toBeLessThanOrEqual(GOAL);
});
