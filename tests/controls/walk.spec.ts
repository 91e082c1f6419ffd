/*
 * Goes through the benches linked in the navigation, has `pressAllTwice` press their controls, and
 * prints for each bench its name, how often it was drawn anew, the time taken and the strays, cut
 * to 300 characters each. It reports strays and doesn't assert that there are none.
 */
import { expect, test } from '@playwright/test';
import { pressAllTwice } from '../support/trembling-hand';
import { WORKBENCH } from '../support/workbench';

test('walk', async ({ page }) => {
  test.setTimeout(120000);
  page.context().on('page', (other) => {
    if (other !== page) void other.close();
  });
  // An open dialog would block the page and the presses after it.
  page.on('dialog', (d) => void d.dismiss());
  await page.goto(WORKBENCH);
  await expect(page.getByRole('heading', { level: 1 })).toBeVisible();
  const names = await page.locator('nav a[href^="#"]').allTextContents();
  for (const text of names) {
    const name = text.trim();
    const t = Date.now();
    let n = 0;
    const strays = await pressAllTwice(page, 'main', async () => {
      n++;
      await page.evaluate(async (name) => {
        const until = async (isReady: () => unknown) => {
          for (let i = 0; i < 100 && !isReady(); i++) await new Promise((r) => setTimeout(r, 10));
        };
        const title = () => document.querySelector('h1')?.textContent;
        for (const dialog of document.querySelectorAll('dialog[open]')) (dialog as HTMLDialogElement).close();
        location.hash = 'no';
        // Another heading must show first, or the old drawing could pass for the new one.
        await until(() => title() === 'ChatPane');
        location.hash = name;
        await until(() => title() === name && document.querySelector('main section'));
        await new Promise((r) => setTimeout(r, 20));
      }, name);
    });
    console.log(
      name.trim(),
      n,
      Date.now() - t,
      'ms',
      JSON.stringify(
        strays.map((s) => s.slice(0, 300)),
        null,
        1,
      ),
    );
  }
});
