import type { BrowserContext, Locator, Page } from '@playwright/test';
import { STORED_UNDER } from '../src/platform/private-key/stored-under';
import { expect, test } from './support/fixtures';

test.skip(({ isMobile }) => isMobile, 'the size of the page makes no difference');

const addressesOf = (links: Locator) => links.evaluateAll((all) => all.map((link) => (link as HTMLAnchorElement).href));

/** Opens each link in a tab of its own and checks the page. `look` can check more once the page has started. */
async function follow(context: BrowserContext, links: Locator, look?: (tab: Page, address: string) => unknown) {
  for (const address of new Set(await addressesOf(links))) {
    const tab = await context.newPage();
    const problems: string[] = [];
    tab.on('pageerror', ({ message }) => problems.push(message));
    tab.on('console', (message) => message.type() === 'error' && problems.push(message.text()));
    const status = (await tab.goto(address))?.status();
    expect([address, status]).toEqual([address, 200]);
    // Pages that only redirect have no heading, so this waits for the page behind them.
    await expect(tab.getByRole('heading').first(), address).toBeVisible();
    await expect(tab.locator('#app-starting'), address).toBeHidden();
    // The element that the address names must exist as well. This is polled, because a sign-in by link still redirects
    // to the home page.
    await expect.poll(() => tab.locator(new URL(tab.url()).hash || 'body').count(), address).toBe(1);
    await look?.(tab, address);
    expect([address, ...problems]).toEqual([address]);
    await tab.close();
  }
}

/** Resolves with whether the patient is signed in. The browser needs both the session and the private key: without the
 *  key, the application redirects to the sign-in page. */
async function isSignedIn(context: BrowserContext): Promise<boolean> {
  const { origins } = await context.storageState();
  const hasKey = origins.some(({ localStorage }) => localStorage.some(({ name }) => name === STORED_UNDER));
  return hasKey && (await context.request.get('user-data?tzOffset=0')).ok();
}

for (const [start, path] of [
  ['the site', 'site/'],
  // One doctor is enough: all have the same page.
  ['the booking partner', 'ordavio/?q=weber'],
] as const)
  test(`every link of ${start} leads to a page that is there, and none signs the patient out`, async ({
    context,
    control,
    page,
  }) => {
    await page.goto(control.openAddress(`/${path}`));
    // Waits for the header menu, because its links are followed as well.
    await expect(page.getByRole('button', { name: 'Account' })).toBeVisible();
    const links = page.locator('a[href]:not([href^="tel:"])').filter({ hasNotText: 'Sign out' });
    await follow(context, links);
    expect(await isSignedIn(context)).toBe(true);
  });

test('every link to try opens what it asks for', async ({ context, page }) => {
  await page.goto('demo/links');
  const others = page.getByRole('heading', { name: 'For people who aren’t signed in' }).locator('+ ul a');
  const signIns = await addressesOf(others.filter({ hasText: 'Sign in' }));
  const forNewcomers = await addressesOf(others.filter({ hasNotText: 'Sign in' }));
  await follow(context, page.getByRole('link'), async (tab, address) => {
    if (forNewcomers.includes(address)) return;
    // The link must open a view above the tabs, with which the application begins. A sign-in must be finished before its tab
    // is closed: Chromium can hang for a minute if a tab closes between two pages.
    await expect(tab, address).toHaveURL(signIns.includes(address) ? /#tabstrip-/ : /#(?!tabstrip-)./);
    expect(await isSignedIn(context)).toBe(true);
  });
});
