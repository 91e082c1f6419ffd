/*
 * Makes one test for each section, in which controls are pressed twice and no strays may be left
 * over.
 */
import { expect, test } from './support/fixtures';
import { pressAllTwice } from './support/trembling-hand';

test.skip(({ isMobile }) => isMobile, 'a mouse presses a button where a finger does');

const places = ['search', 'messages', 'condition', 'profile', 'reminders', 'vitals'];

for (const place of places)
  test(`a double press in the section "${place}" does one thing`, async ({ control, openHome, page }) => {
    const view = page.locator('.view:not(.is-left)');
    await openHome(page, { hash: `#tabstrip-${place}` });
    const strays = await pressAllTwice(page, '.view:not(.is-left)', async () => {
      // Brings the section back by its full address, and waits for a first control so that
      // pressing doesn't begin in an empty view.
      await page.goto(control.openAddress(`/m/?desktop=1#tabstrip-${place}`));
      await expect(view.locator('button, ion-item').first()).toBeVisible();
    });
    expect(strays).toEqual([]);
  });
