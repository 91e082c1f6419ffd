import { expect, type Page } from '@playwright/test';

/** A page that is open already goes on asking the network for a moment after `route` has answered. A press right after it
 *  would slip through. */
export function holdRoutes(page: Page): void {
  const route = page.route.bind(page);
  page.route = async (...rule) => {
    const end = await route(...rule);
    if (!page.url().startsWith('http')) return end;
    const probe = new URL('/is-routed', page.url()).href;
    await route(probe, (request) => request.fulfill({ status: 204 }));
    const ask = (address: string) =>
      fetch(address).then(
        ({ status }) => status,
        () => 0,
      );
    await expect(async () => expect(await page.evaluate(ask, probe)).toBe(204)).toPass();
    return end;
  };
}
