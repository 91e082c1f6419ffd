import { expect, type Page } from '@playwright/test';

/** Makes `page.route` resolve only once the page uses the new route. An open page ignores it for a moment, so a press
 *  right after it would reach the real service. */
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
