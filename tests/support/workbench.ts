import { expect, type Page } from '@playwright/test';
import { countEachPress } from './quick-presses';

export const WORKBENCH = 'src/workbench/page.html';

/** Opens the bench of a control on the workbench. */
export async function openBench(page: Page, name: string, query = ''): Promise<void> {
  await page.addInitScript(countEachPress);
  await page.goto(`${WORKBENCH}?${query}#${name}`);
  await expect(page.getByRole('heading', { level: 1, name })).toBeVisible();
}

/** Returns one of the states that a bench shows. */
export const state = (page: Page, name: string) => page.getByRole('region', { name, exact: true });
