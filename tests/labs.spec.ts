/*
 * Drives a patient's lab results in a browser: scanning, typing, correcting and deleting values,
 * also for another member of the family. From the list, the tests go down to a panel and then to a
 * single value, and the locators at the top find these three levels by id. What the page shows is
 * compared with the records that control returns, so a change that is merely displayed is not
 * enough. Errors of the server and lost connections are produced between the steps to see that
 * typed values survive them.
 */
import type { Page } from '@playwright/test';
import type { LabResult } from '../src/profile/model/lab-results';
import type { Control } from './support/control';
import { expect, test } from './support/fixtures';
import { inspectScreen } from './support/inspect-screen';
import { untilHome } from './support/sign-in-page';

test.skip(({ isMobile }) => isMobile, 'the size of the page makes no difference');

const list = (page: Page) => page.locator('#tabstrip-profile-lab-results');
const panel = (page: Page) => page.locator('#lab-panel');
const labTest = (page: Page) => page.locator('#lab-item-info');

/**
 * Reads the stored results of the first profile and not what the page shows. Each call asks anew,
 * so a list taken before a change can be compared with one taken after it.
 */
const resultsOf = async (control: Control) => (await control.records('profile'))[0]!.labResults as LabResult[];

/**
 * Expects that the page has been opened already. It waits for the heading, so that the next step
 * doesn't search a list that is still on its way.
 */
async function openLabs(page: Page) {
  await untilHome(page);
  await page.locator('#profile-lab-results').click();
  await expect(list(page).getByRole('heading', { name: 'Lab Results' }).first()).toBeVisible();
}

test('a lab sheet is read, mended and added; later changed and removed', async ({ page, control, openHome }) => {
  await openHome(page, { hash: '#tabstrip-profile' });
  await openLabs(page);
  const before = await resultsOf(control);
  await list(page).getByRole('button', { name: 'Add results' }).click();
  // The wait has to begin before the press, or the event of the file chooser could pass unnoticed.
  // The promise is awaited two lines further down.
  const chooser = page.waitForEvent('filechooser');
  await page.getByRole('button', { name: 'Scan document' }).click();
  // The file holds just the word "sheet" and is no real image, so the values that appear in the
  // panel can't have been read from it.
  await (await chooser).setFiles({ name: 'sheet.png', mimeType: 'image/png', buffer: Buffer.from('sheet') });

  // Corrects the second glucose value, which is that of the urine.
  await panel(page).getByLabel('Name of the panel').fill('Hospital');
  await panel(page)
    .getByRole('button', { name: /^Glucose/ })
    .nth(1)
    .click();
  await labTest(page).getByLabel('Enter value').fill('0.7');
  await labTest(page).getByText('Back').click();
  // A list of patterns also checks number and order: there must be exactly two glucose buttons,
  // the first still with 5.4 and the second with the corrected 0.7.
  await expect(panel(page).getByRole('button', { name: /^Glucose/ })).toHaveText([/5.4/, /0.7/]);
  await panel(page).getByRole('checkbox', { name: /^pH/ }).click();

  // Makes the first attempt to add the panel fail. The second press of Add is expected to succeed
  // without any reset, so the disturbance must be used up by then.
  await control.disturb('addCustomLabResult', { status: 500 });
  await panel(page).getByRole('button', { name: 'Add' }).click();
  await expect(page.getByText('You are currently offline.')).toBeVisible();
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  // The failed attempt may neither store anything nor empty the panel, which is why the name is
  // checked next.
  expect(await resultsOf(control)).toEqual(before);
  await expect(panel(page).getByLabel('Name of the panel')).toHaveValue('Hospital');
  await panel(page).getByRole('button', { name: 'Add' }).click();

  const row = list(page).getByRole('listitem').filter({ hasText: 'Hospital' });
  await row.getByRole('button', { name: /^Hospital/ }).click();
  await panel(page)
    .getByRole('button', { name: /^Glucose/ })
    .first()
    .click();
  await labTest(page).getByLabel('Enter value').fill('6.1');
  await labTest(page).getByLabel('Enter value').press('Enter');
  await panel(page).getByText('Results', { exact: true }).click();
  await expect(panel(page)).toBeHidden();
  const stored = (await resultsOf(control)).find(({ name }) => name === 'Hospital')!;
  // Order counts here. The first glucose went from 5.4 to 6.1 after saving, the second kept the
  // 0.7 from before, and pH is missing because its box was clicked before adding.
  expect(stored.values!.map(({ name, value }) => `${name} ${value}`)).toEqual([
    'Glucose 6.1',
    'Creatinine 71 µmol/L',
    'Sedimentation rate 14 mm/h',
    'Glucose 0.7',
  ]);

  // Delete goes to the button of the row, but the Enter after it goes to whatever has the focus by
  // then. The row is a locator and is searched anew, so it can be expected to have no match
  // afterwards.
  await row.getByRole('button', { name: /^Hospital/ }).press('Delete');
  await page.keyboard.press('Enter');
  await expect(row).toHaveCount(0);
  expect(await resultsOf(control)).toEqual(before);
});

test('in large letters, what deletes a result under the mouse covers nothing of it', async ({ openHome, page }) => {
  await openHome(page, { hash: '#tabstrip-profile' });
  await openLabs(page);
  await page.evaluate(() => {
    document.documentElement.style.fontSize = '200%';
  });
  const result = list(page).locator('.list-row', { hasText: 'A1c' }).first();
  await result.hover();
  await expect(result.locator('.row-reveal')).toBeVisible();
  // The function runs inside the page and returns a list of what it finds, so an empty list is the
  // good result.
  expect(await page.evaluate(inspectScreen)).toEqual([]);
});

test('a panel filled by hand is left for the list in one step, and the next one leads on', async ({
  page,
  control,
  openHome,
}) => {
  await openHome(page, { hash: '#tabstrip-profile' });
  await openLabs(page);
  await list(page).getByRole('button', { name: 'Add results' }).click();
  await page.locator('#create-lab-results').getByRole('button', { name: 'Lipids' }).click();
  const picker = page.locator('#lab-result-details');
  await picker.getByRole('button', { name: 'Select all' }).click();
  await picker.getByRole('button', { name: 'Add' }).click();
  await panel(page)
    .getByRole('button', { name: /cholesterol/i })
    .first()
    .click();
  await labTest(page).getByLabel('Enter value').fill('4.1');
  await labTest(page).getByText('Back').click();
  await expect(panel(page).getByRole('button', { name: /cholesterol.*4\.1/i })).toBeVisible();
  await panel(page).getByText('Results', { exact: true }).click();
  await expect(list(page)).toBeVisible();
  // Going back once from the list must be enough to come home. A history entry left by the panel
  // or the picker would stop the way there.
  await page.goBack();
  await untilHome(page);
  expect((await resultsOf(control)).at(-1)!.values![0]).toMatchObject({ value: '4.1' });
});

test('a value typed without a connection stays until it is saved', async ({ page, control, context, openHome }) => {
  await openHome(page, { hash: '#tabstrip-profile' });
  await openLabs(page);
  const row = list(page).getByRole('listitem').filter({ hasText: 'Glucose in blood' }).first();
  await row.getByRole('button', { name: /^Glucose/ }).click();
  await expect(labTest(page).getByText('Blood sugar changes with every meal.')).toBeVisible();
  const value = labTest(page).getByLabel('Enter value');
  await value.fill('7.2');
  await context.setOffline(true);
  // Leaving the value is what saves it. Without a connection this fails, so the field must stay
  // open with 7.2 until the second press of Back.
  await labTest(page).getByText('Back').click();
  await expect(page.getByText('You are currently offline.')).toBeVisible();
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  await expect(value).toHaveValue('7.2');
  await context.setOffline(false);
  await labTest(page).getByText('Back').click();
  await expect(row).toContainText('7.2 mmol/L');
  // Several results may have the same id, so the last of them is taken.
  const saved = (await resultsOf(control)).filter(({ id }) => id === 161).at(-1)!;
  expect(saved.values).toMatchObject([{ value: '7.2', units: 'mmol/L' }]);
});

test('each member of the family has their own results', async ({ page, control, openHome }) => {
  await openHome(page, { hash: '#tabstrip-profile' });
  await untilHome(page);
  // Holds the profiles back for 800 milliseconds, so that switching to Sofie and opening her
  // results can overtake the answer.
  await control.disturb('profile/all', { delay: 800 });
  await page.getByRole('button', { name: 'Sofie' }).click();
  await page.locator('#profile-lab-results').click();
  await expect(list(page).locator('.profile-indicator')).toContainText('Sofie');
  await expect(list(page).getByText('Iron status').first()).toBeVisible();
  // A count of zero would also hold for a list that is still empty. It means something only
  // because "Iron status" has been awaited before.
  await expect(list(page).getByText('Lipids')).toHaveCount(0);
});
