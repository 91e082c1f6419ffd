/*
 * Checks which scripts, markup, addresses and redirects the pages accept. The tests put something
 * forbidden into a real page and look for its effect, and several then try something allowed, to
 * show that the page still works. `runsInPage` serves both the sign-in page and the home page,
 * whose policies differ in one point.
 */
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Page } from '@playwright/test';
import { expect, test } from './support/fixtures';
import { openSignIn } from './support/sign-in-page';

test.skip(({ isMobile }) => isMobile, 'the size of the page makes no difference');

/** Resolves with which kinds of scripts run if they get into the page. */
const runsInPage = (page: Page) =>
  page.evaluate(async () => {
    const ran = { inline: false, handler: false, foreign: false, evaluated: false };
    // The flags become global, because the injected scripts have no access to local variables and
    // set them by the name `ran`.
    Object.assign(window, { ran });
    const add = (fields: object) =>
      new Promise((resolve) => {
        // A script that is refused reports an error instead of loading. Both events end the wait,
        // since the flags alone tell what has run.
        const script = Object.assign(document.createElement('script'), fields, { onload: resolve, onerror: resolve });
        document.body.append(script);
        // An inline script has run or been refused as soon as it is in the page, and no event
        // follows.
        if (!script.src) resolve(undefined);
      });
    await add({ text: 'ran.inline = true' });
    await add({ src: 'https://foreign.example/script.js' });
    const button = document.createElement('button');
    button.setAttribute('onclick', 'ran.handler = true');
    button.click();
    // Delayed, because code that the test itself runs has more rights than the page.
    await new Promise<void>((resolve) =>
      setTimeout(() => {
        try {
          new Function('ran.evaluated = true')();
        } catch {
          // The page's policy has refused the code.
        }
        resolve();
      }),
    );
    return ran;
  });

test('pages run the scripts of their site, and only the home page compiles text', async ({ page, openHome }) => {
  // The foreign site answers with a script that would set its flag. If the flag stays false, the
  // reason is the policy and not a failed connection.
  await page.route('https://foreign.example/**', (route) =>
    route.fulfill({ contentType: 'text/javascript', body: 'ran.foreign = true' }),
  );
  const refused: string[] = [];
  page.on('console', (message) => {
    if (message.text().includes('Content Security Policy')) refused.push(message.text());
  });
  const nothing = { inline: false, handler: false, foreign: false, evaluated: false };
  await openSignIn(page);
  // The page's own scripts mustn't break the policy. After the attempts there must be reports,
  // which shows that the policy has stopped them.
  expect(refused).toEqual([]);
  expect(await runsInPage(page)).toEqual(nothing);
  expect(refused).not.toEqual([]);

  // Empties the list in place, because the listener keeps adding to this same array.
  refused.length = 0;
  await openHome(page);
  await expect(page.getByRole('heading', { level: 1 })).toBeVisible();
  // Waits until the start is over, so that a refusal during it would already be in the list.
  await expect(page.locator('#app-starting')).toBeHidden();
  expect(refused).toEqual([]);
  expect(await runsInPage(page)).toEqual({ ...nothing, evaluated: true });
});

test('the markup of a document keeps its look and loses its scripts', async ({ page }) => {
  await openSignIn(page);
  await page.evaluate(() => {
    // The line break inside `javascript:` is there on purpose: browsers drop it when they read an
    // address. The link must lose its target but keep its text, the image loses its handler, and
    // the form disappears.
    const termsMarkup =
      '<p>Be <b>well</b></p><img src="x" onerror="alert(1)"><a href="java&#10;script:alert(1)">Here</a><form></form>';
    const view = '#terms-and-conditions-view-mobile';
    // biome-ignore lint/suspicious/noExplicitAny: called as scripts of editions do
    (window as any).vemo.loginService.navigate({ view, viewModel: { termsTitle: 'Terms', termsMarkup } });
  });
  const markup = await page.locator('.terms').innerHTML();
  expect(markup).toBe('<p>Be <b>well</b></p><img src="x"><a>Here</a>');
});

test('the window that waits for its address opens pages and no scripts', async ({ page }) => {
  await page.goto('redirect-proxy');
  const goTo = (address: string) =>
    page.evaluate((target) => {
      (window as unknown as { redirectProxy: { goto(url: string): void } }).redirectProxy.goto(target);
    }, address);
  // The second address hides a line break in its scheme, which the browser would ignore.
  for (const address of ['javascript:document.title="ran"', 'java\nscript:document.title="ran"', 'data:text/html,ran'])
    await goTo(address);
  await expect(page).toHaveTitle(/Vemora/);
  await expect(page).toHaveURL(/redirect-proxy$/);
  // A page of the site still opens from the same window, so the addresses before were refused and
  // not merely lost.
  await goTo('/terms/terms/en');
  await page.waitForURL('**/terms/terms/en');
});

test('the private key follows no redirect to another site', async ({ page, openHome }) => {
  const received: unknown[] = [];
  // Lets any site read its replies, so the browser's rules for foreign sites don't stop the
  // request. Port 0 lets the system choose a free one.
  const foreign = createServer(({ headers }, response) => {
    received.push(headers);
    response.writeHead(200, { 'Access-Control-Allow-Origin': '*', 'Access-Control-Allow-Headers': '*' }).end('[]');
  });
  await new Promise<void>((resolve) => foreign.listen(0, '127.0.0.1', resolve));
  const Location = `http://127.0.0.1:${(foreign.address() as AddressInfo).port}/`;
  await openHome(page);
  // Before the key is there, a request couldn't give it away, and the test would prove nothing.
  await page.waitForFunction('window.vemo?.getUserPrivateKey?.()');
  await page.route('**/api/v1/share/all', (route) => route.fulfill({ status: 302, headers: { Location } }));
  expect(await page.evaluate('vemo.server.share.getAll().then(() => "followed", () => "refused")')).toBe('refused');
  foreign.close();
  // A refusal in the page isn't enough, because the headers could have been sent before it.
  expect(received).toEqual([]);
});

test('an address that names no section leaves the page as it was', async ({ page, openHome }) => {
  const errors: Error[] = [];
  page.on('pageerror', (error) => errors.push(error));
  await openHome(page);
  await expect(page.locator('#tabstrip-search')).toBeVisible();
  // Every ordinary object inherits `constructor` and `__proto__`, so looking these names up in a
  // table of sections could find something, unlike `nonsense`.
  for (const name of ['nonsense', 'constructor', '__proto__']) {
    await page.evaluate((hash) => {
      location.hash = hash;
    }, `#tabstrip-${name}`);
    await page.getByRole('button', { name: 'OK', exact: true }).click();
    await expect(page.locator('#tabstrip-search')).toBeVisible();
    await expect(page).toHaveURL(/#tabstrip-search$/);
  }
  await page.locator('#sectionTabStrip [data-section=profile]').click();
  await expect(page.locator('#tabstrip-profile').getByRole('heading', { level: 1 })).toBeVisible();
  expect(errors).toEqual([]);
});
