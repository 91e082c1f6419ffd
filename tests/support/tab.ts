import type { Page } from '@playwright/test';

/** Tells the page that its tab goes to the background or comes back. A real second tab leaves the first one visible in a
 *  browser without a screen. */
export const turnTab = (page: Page, visibilityState: 'hidden' | 'visible') =>
  page.evaluate((state) => {
    Object.defineProperty(document, 'visibilityState', { value: state, configurable: true });
    Object.defineProperty(document, 'hidden', { value: state === 'hidden', configurable: true });
    document.dispatchEvent(new Event('visibilitychange'));
  }, visibilityState);
