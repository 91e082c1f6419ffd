import type { Page } from '@playwright/test';

/** Makes the page as slow as on an old phone. Resolves with a function that ends this. */
export async function slowDown(page: Page): Promise<() => Promise<unknown>> {
  const browser = await page.context().newCDPSession(page);
  await browser.send('Emulation.setCPUThrottlingRate', { rate: 4 });
  return () => browser.send('Emulation.setCPUThrottlingRate', { rate: 1 });
}
