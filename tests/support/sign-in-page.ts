import type { Page } from '@playwright/test';
import { expect } from './fixtures';

interface PageOptions {
  query?: string;
  /** settings of the deployment */
  settings?: object;
}

/** Opens the sign-in page as somebody who isn't signed in. */
export async function openSignIn(page: Page, { query = '', settings }: PageOptions = {}): Promise<void> {
  if (settings)
    await page.route('**/config.js', async (route) => {
      const response = await route.fetch();
      const body = `${await response.text()}\nObject.assign(window, ${JSON.stringify(settings)});`;
      await route.fulfill({ response, body });
    });
  await page.goto(`m-login/?noredirect=true&${query}`);
  await expect(page.locator('#app-starting')).toBeHidden();
}

/** The sign-in has led to the home page. A test that ends while that page still loads can hang. */
export async function expectHome(page: Page): Promise<void> {
  await page.waitForURL((url) => url.pathname === '/m/');
  await expect(page.getByRole('heading', { level: 1 }).first()).toBeVisible();
}

/** The next request to the address finds no connection. */
export const loseOnce = (page: Page, address: string) => page.route(address, (route) => route.abort(), { times: 1 });

/** How often the page has asked for the address since this call. */
export function countRequests(page: Page, address: string): () => number {
  let count = 0;
  page.on('request', (request) => {
    if (request.method() === 'POST' && request.url().includes(address)) count++;
  });
  return () => count;
}
