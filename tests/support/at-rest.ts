import type { Page } from '@playwright/test';

/** Resolves when the page has left its elements and its address alone for a quarter of a second's frames. Counted in
 *  frames, a busy machine gets more time. */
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
