import type { Page } from '@playwright/test';

/** Simulates that the page's tab is hidden or shown again. Without a screen, a real second tab would leave the first
 *  one visible. */
export const turnTab = (page: Page, visibilityState: 'hidden' | 'visible') =>
  page.evaluate((state) => {
    Object.defineProperty(document, 'visibilityState', { value: state, configurable: true });
    Object.defineProperty(document, 'hidden', { value: state === 'hidden', configurable: true });
    document.dispatchEvent(new Event('visibilitychange'));
  }, visibilityState);
