/*
 * Opens each of six benches in a test of its own and expects as many threads as states, no
 * uncaught error and no console message of whatever level.
 */
import { expect, test } from '@playwright/test';
import { untilAtRest } from '../support/at-rest';
import { openBench } from '../support/workbench';

for (const name of ['MessageCards', 'ServiceCards', 'CardsAndBanners', 'ConclusionCards', 'Payments', 'Appointments'])
  test(`the conversations of the workbench are drawn without a fault: ${name}`, async ({ page }) => {
    const faults: string[] = [];
    // Both listeners come before openBench, or faults of the first drawing would be missed.
    page.on('pageerror', ({ message }) => faults.push(message));
    page.on('console', (message) => faults.push(message.text()));
    await openBench(page, name);
    const states = await page.locator('.state').count();
    await expect(page.locator('.state .bench-thread')).toHaveCount(states);
    await untilAtRest(page);
    expect(faults).toEqual([]);
  });
