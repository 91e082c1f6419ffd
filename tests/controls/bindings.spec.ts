/*
 * Drives the Bindings bench in a browser and reads what its bindings left in the DOM: formatted
 * dates, translated texts, cleaned markup and toggled classes. Each test opens the bench anew with
 * openBench and then narrows to labelled examples with state, so none relies on what another has
 * clicked.
 */
import { expect, test } from '@playwright/test';
import { openBench, state } from '../support/workbench';

test('bindings show dates, and texts and cleaned markup in the language of the page', async ({ page }) => {
  await openBench(page, 'Bindings');
  await expect(state(page, 'Date').getByRole('time')).toHaveText('05 Mar 2026');
  await expect(state(page, 'No date').getByRole('time')).toHaveText('N/A');
  await expect(state(page, "Text in the user's language").locator('span')).toHaveText('Morning dose');
  const advice = state(page, "Markup in the user's language");
  await expect(advice.locator('b')).toHaveText('with food');
  // A count of zero would also pass before the markup is drawn. The wait for the bold words above
  // makes sure that the advice is there.
  await expect(advice.locator('[onerror]')).toHaveCount(0);
  await expect(page).not.toHaveTitle('harmed');
});

test('cleaned markup sends nothing, covers nothing and asks no foreign host', async ({ page }) => {
  const asked: string[] = [];
  // The listener must be in place before the bench opens, since requests made during loading
  // aren't reported to a later one.
  page.on('request', (request) => asked.push(request.url()));
  await openBench(page, 'Bindings');
  const letter = state(page, 'Markup that wants more than to be read');
  await expect(letter).toContainText('Dear patient');
  await expect(letter.getByAltText('seen')).not.toHaveAttribute('src');
  await expect(letter.locator('form, input, style, [style], p[class], p[id], [srcset]')).toHaveCount(0);
  expect(asked.filter((address) => address.includes('foreign.example'))).toEqual([]);
});

test('a binding of classes leaves the others alone', async ({ page }) => {
  await openBench(page, 'Bindings');
  const entry = state(page, 'Classes by name').locator('span', { hasText: 'Ibuprofen' });
  await state(page, 'Classes by name').getByRole('button').click();
  // Further classes are ignored, but both of these are needed: past must come without pushing out
  // entry.
  await expect(entry).toContainClass('entry past');
  await state(page, 'Classes by name').getByRole('button').click();
  await expect(entry).not.toContainClass('past');
});
