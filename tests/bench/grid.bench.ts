/*
 * Scrolls two large grids of the workbench and fails if the longest frame of either exceeds the
 * limit.
 */
import { expect, test } from '@playwright/test';
import { WORKBENCH } from '../support/workbench';
import { longestFrame } from './longest-frame';

const LONGEST_FRAME = 50;

// Turns off traces, because recording them delays frames.
test.use({ trace: 'off' });

for (const name of ['500 pictures', '500 documents'])
  test(`scrolling ${name}`, async ({ page }) => {
    test.slow();
    const longest = await longestFrame(page, async () => {
      // Leaves the workbench first, because going to the same address again would not load it
      // anew, and a later round would find the grid already scrolled.
      await page.goto('about:blank');
      await page.goto(`${WORKBENCH}#LargeGrids`);
      const grid = page.getByRole('region', { name }).locator('.frame');
      await expect(grid.locator('img').first()).toBeVisible();
      await grid.scrollIntoViewIfNeeded();
      return grid;
    });
    console.log(`scrolling ${name}: longest frame ${longest} ms, at most ${LONGEST_FRAME} ms`);
    expect(longest).toBeLessThanOrEqual(LONGEST_FRAME);
  });
