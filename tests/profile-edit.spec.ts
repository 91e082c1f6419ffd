/*
 * Edits a patient's profile in the browser and compares the screen with the records that the
 * service holds. The first test saves a change, checks the converted values and the weight
 * history, and reads the form again after a reload. The second makes saving fail offline and by
 * server errors, and expects the entries to stay in the form while the record keeps its old name.
 * Both enter the form through `openEdit`.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './support/fixtures';

const update = (page: Page) => page.getByRole('button', { name: 'Update', exact: true }).click();

async function openEdit(page: Page) {
  await page.getByRole('button', { name: 'Edit', exact: true }).click();
  // Waiting for the focus ensures that the form is open before a test types into it.
  await expect(page.getByLabel('First name')).toBeFocused();
}

test('a profile is changed in both kinds of units, kept by the service and there after a reload', async ({
  page,
  control,
  isMobile,
  openHome,
}) => {
  await openHome(page, { hash: '#tabstrip-profile' });
  // Read before the edit, as the baseline for the weight history below.
  const [before] = await control.records('profile');
  await openEdit(page);
  await page.getByLabel('First name').fill('Marta');
  // The decimal comma is deliberate: the entry must be read as 70.5, which the field shows with a
  // point after the reload.
  await page.getByLabel('Weight, kg').fill('70,5');
  await page.getByRole('radio', { name: 'ft/in' }).click();
  await page.getByLabel('Height, ft').fill('5');
  await page.getByLabel('Height, in').fill('8');
  await page.getByRole('button', { name: 'Delete: Penicillin' }).click();
  await page.getByRole('button', { name: 'Add allergy' }).click();
  await page.getByLabel('What are you allergic to?').fill('lat');
  await page.getByRole('button', { name: 'Latex', exact: true }).click();

  // Every way out must ask once, and "Stay" must keep all entries.
  if (isMobile) await page.goBack();
  else await page.locator('#sectionTabStrip [data-section=messages]').click();
  await expect(page.getByRole('heading', { name: 'Leave this page?' })).toBeVisible();
  await page.getByRole('button', { name: 'Stay' }).click();
  await expect(page.getByRole('heading', { name: 'Leave this page?' })).toBeHidden();
  await expect(page.getByLabel('First name')).toHaveValue('Marta');

  await update(page);
  await expect(page.getByRole('heading', { level: 1, name: 'Marta Jensen' })).toBeVisible();
  const [after] = await control.records('profile');
  // The record holds pounds and inches: 70.5 kg / 0.45359237 is 155.43 after rounding, and 5 ft 8
  // in is 5 × 12 + 8 = 68.
  expect(after).toMatchObject({ firstName: 'Marta', weight: 155.43, height: 68, heightUnit: 0, allergies: ['Latex'] });
  const history = (record: object) => (record as { oldWeights: { oldValue: number }[] }).oldWeights;
  // One save adds exactly one entry to the history, and that entry holds the weight from before
  // the edit.
  expect(history(after!)).toHaveLength(history(before!).length + 1);
  expect(history(after!).at(-1)).toMatchObject({ oldValue: before!.weight });

  await page.reload();
  await openEdit(page);
  await expect(page.getByLabel('Weight, kg')).toHaveValue('70.5');
  await expect(page.getByLabel('Height, ft')).toHaveValue('5');
  await expect(page.getByLabel('Height, in')).toHaveValue('8');
  await expect(page.getByRole('button', { name: 'Delete: Latex' })).toBeVisible();
  // Nothing was typed, so the page must not ask.
  await page.goBack();
  await expect(page.getByRole('button', { name: 'Edit', exact: true })).toBeFocused();
});

test('what could not be saved stays on the screen, and nothing of it on the service', async ({
  page,
  context,
  control,
  openHome,
}) => {
  await openHome(page, { hash: '#tabstrip-profile' });
  await openEdit(page);
  await page.getByLabel('First name').fill('Marta');
  // Tries to save, expects the message, closes it and checks that the typed name is still in the
  // form. The form stays open, so the next failure can be tried on the same entries.
  const isRefused = async (text: string) => {
    await update(page);
    await expect(page.getByText(text)).toBeVisible();
    await page.getByRole('button', { name: 'OK', exact: true }).click();
    await expect(page.getByLabel('First name')).toHaveValue('Marta');
  };
  await context.setOffline(true);
  await isRefused('You are currently offline.');
  await context.setOffline(false);
  await control.disturb('validateProfileFields', { status: 500 });
  await isRefused('Server error occurred. Please try again or contact our support.');
  await control.disturb('profile/', { status: 500 });
  await isRefused('Server error occurred. Please try again or contact our support.');
  // The names differ by one letter: "Martha" is the stored one, "Marta" the one that was typed and
  // refused.
  expect((await control.records('profile'))[0]!.firstName).toBe('Martha');

  await page.goBack();
  await page.getByRole('button', { name: 'Leave', exact: true }).click();
  await expect(page.getByRole('heading', { level: 1, name: 'Martha Jensen' })).toBeVisible();
});
