import { expect, test } from '@playwright/test';
import { WORKBENCH } from '../support/workbench';

const LONGEST_FRAME = 50;
const ROUNDS = 3;

// Recording takes frames of its own.
test.use({ trace: 'off' });

/** Scrolls from the top to the end and answers the longest time between two frames. */
async function scroll(element: Element): Promise<number> {
  const nextFrame = () => new Promise<number>(requestAnimationFrame);
  const end = element.scrollHeight - element.clientHeight;
  let longest = 0;
  let last = await nextFrame();
  for (let top = 0; top < end; top += 40) {
    element.scrollTop = top;
    const now = await nextFrame();
    longest = Math.max(longest, now - last);
    last = now;
  }
  return longest;
}

for (const name of ['500 pictures', '500 documents'])
  test(`scrolling ${name}`, async ({ page }) => {
    test.slow();
    const rounds: number[] = [];
    for (let round = 0; round < ROUNDS; round++) {
      await page.goto('about:blank');
      await page.goto(`${WORKBENCH}#LargeGrids`);
      const grid = page.getByRole('region', { name }).locator('.frame');
      await expect(grid.locator('img').first()).toBeVisible();
      await grid.scrollIntoViewIfNeeded();
      await page.waitForTimeout(1000);
      const browser = await page.context().newCDPSession(page);
      await browser.send('Emulation.setCPUThrottlingRate', { rate: 4 });
      rounds.push(await grid.evaluate(scroll));
      await browser.send('Emulation.setCPUThrottlingRate', { rate: 1 });
    }
    // Whatever else runs on the computer only makes frames longer.
    const longest = Math.round(Math.min(...rounds));
    console.log(`scrolling ${name}: longest frame ${longest} ms, at most ${LONGEST_FRAME} ms`);
    expect(longest).toBeLessThanOrEqual(LONGEST_FRAME);
  });
