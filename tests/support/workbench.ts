import { expect, type Page } from '@playwright/test';
import { countEachPress } from './quick-presses';

export const WORKBENCH = 'src/workbench/page.html';

/** Opens a control on the workbench, by the name of its bench. */
export async function openBench(page: Page, name: string, query = ''): Promise<void> {
  await page.addInitScript(countEachPress);
  await page.goto(`${WORKBENCH}?${query}#${name}`);
  await expect(page.getByRole('heading', { level: 1, name })).toBeVisible();
}

/** One of the states that the bench shows. */
export const state = (page: Page, name: string) => page.getByRole('region', { name, exact: true });
