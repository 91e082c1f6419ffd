import type { Page } from '@playwright/test';

/** Resolves when the page's elements and address haven't changed for a quarter of a second. The time is counted in
 *  frames, so that a slow machine gets more of it. */
export const untilAtRest = (page: Page): Promise<void> =>
  page.evaluate(
    () =>
      new Promise<void>((resolve) => {
        let quiet = 0;
        let address = location.href;
        const changes = new MutationObserver(() => {
          quiet = 0;
        });
        changes.observe(document, { attributes: true, characterData: true, childList: true, subtree: true });
        const look = () => {
          quiet = location.href === address ? quiet + 1 : 0;
          address = location.href;
          if (quiet < 15) return requestAnimationFrame(look);
          changes.disconnect();
          resolve();
        };
        look();
      }),
  );
