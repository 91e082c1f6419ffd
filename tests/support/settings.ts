/*
 * Goes through the profile section to its settings button and waits for a first-level heading
 * containing `name`, so other languages pass their own title.
 */
import type { Page } from '@playwright/test';

export const row = (page: Page, name: string) => page.locator('ion-item').getByRole('button', { name, exact: true });

/** Opens the settings from any section. */
export async function openSettings(page: Page, name = 'Settings'): Promise<void> {
  await page.locator('#sectionTabStrip [data-section=profile]').click();
  await page.locator('#profile-settings').click();
  await page.getByRole('heading', { level: 1, name }).waitFor();
}
