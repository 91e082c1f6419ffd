import type { Locator, Page } from '@playwright/test';
import { expect } from './fixtures';

export const view = (page: Page, id: string): Locator => page.locator(`#${id}`);

/** Presses a button of one view. */
export const press = (page: Page, id: string, name: string | RegExp): Promise<void> =>
  view(page, id).getByRole('button', { name }).first().click();

export const goBack = (page: Page, id: string): Promise<void> =>
  view(page, id).getByRole('link', { name: 'Back' }).click();

/** Leaves the views one by one, the last one first. Every other step uses the browser's button instead of the view's
 *  own. Phones and desktops begin differently, so that both ways are tested for each view. */
export async function walkBack(page: Page, ids: string[], isMobile: boolean): Promise<void> {
  for (let index = ids.length - 1; index > 0; index--) {
    if (index % 2 === Number(isMobile)) await page.goBack();
    else await goBack(page, ids[index]!);
    await expect(view(page, ids[index]!)).toBeHidden();
    await expect(view(page, ids[index - 1]!)).toBeVisible();
  }
}
