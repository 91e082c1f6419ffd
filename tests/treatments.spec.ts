/*
 * Follows a treatment through its forms, from the search for a name to the details, and compares
 * what the page shows with what the service has stored. The first test carries one medicine
 * through its whole life, so each step builds on the records left by the one before. The second
 * gives up halfway and expects a question before the entries are lost.
 */
import type { Treatment } from '../src/records';
import { expect, test } from './support/fixtures';

test.skip(({ isMobile }) => !isMobile, 'the size of the page makes no difference');

test('a medicine is added with two hours a day, renamed, stopped and taken again', async ({
  page,
  control,
  openHome,
}) => {
  // Reads the items of all treatments afresh at each call. /Zinc/ finds the medicine under both of
  // its names, /^Zinc$/ only after it has been renamed.
  const itemsOf = async (name: RegExp) =>
    ((await control.records('treatment')) as unknown as Treatment[])
      .flatMap(({ items }) => items)
      .filter((item) => name.test(item.name));
  await openHome(page, { hash: '#tabstrip-condition' });
  const condition = page.locator('#tabstrip-condition-view');
  await condition.locator('ion-segment-button', { hasText: 'Treatments' }).click();
  await condition.getByRole('button', { name: 'Add a treatment' }).click();

  const search = page.locator('#create-condition-item');
  // The name contains HTML, which the row must later show as plain text.
  await search.getByLabel('Search for a treatment...').fill('Zinc <img src=x onerror=alert(1)>');
  await search.getByText('Add just').click();
  const details = page.locator('#create-treatment-details');
  await details.getByLabel('Recurring treatment').check();
  await details.getByRole('button', { name: /^Repeat/ }).click();
  const repeat = page.locator('#treatment-repeat');
  await repeat.getByRole('button', { name: 'Add hour' }).click();
  // The first hour is already filled in as 12:00, so only the second is entered.
  await repeat.getByLabel('Hours 2', { exact: true }).fill('21:30');
  await expect(repeat.getByRole('button', { name: 'Hours 2: 21:30' })).toBeVisible();
  await repeat.getByText('Back', { exact: true }).click();
  await expect(details.getByText('Repeat every day at 12:00, 21:30')).toBeVisible();

  // The first "Done" fails with this status and brings up a message. The form must keep its
  // entries, because the second "Done" sends them without anything being typed again.
  await control.disturb('treatmentItem', { status: 500 });
  await details.getByRole('button', { name: 'Done' }).click();
  await page.getByRole('button', { name: 'OK' }).click();
  await details.getByRole('button', { name: 'Done' }).click();
  const row = condition.getByRole('listitem').filter({ hasText: 'Zinc' });
  await expect(row).toContainText('Zinc <img src=x onerror=alert(1)>Every day at 12:00, 21:30');
  const [added, ...others] = await itemsOf(/Zinc/);
  // The failed attempt must not have left an item of its own.
  expect(others).toEqual([]);

  // The pattern includes the hours, which sets this button apart from those for single actions,
  // such as "Zinc: Set dates".
  await row.getByRole('button', { name: /^Zinc.*at 12:00/ }).click();
  const item = page.locator('#tabstrip-condition-treatment');
  await item.getByRole('button', { name: 'More actions' }).click();
  await page.getByRole('button', { name: 'Edit' }).click();
  await details.getByRole('button', { name: 'Change' }).click();
  await search.getByLabel('Search for a treatment...').fill('Zinc');
  await search.getByText('Change to just').click();
  await details.getByRole('button', { name: 'Done' }).click();
  await expect(item.getByRole('heading', { name: 'Zinc', exact: true })).toBeVisible();
  // Asks repeatedly, since the page may show the new name before the service has stored it. Apart
  // from the name and the date of the update, the item must equal the one added at first.
  await expect.poll(() => itemsOf(/^Zinc$/)).toEqual([{ ...added, name: 'Zinc', dateUpdated: expect.any(String) }]);

  await item.getByText('Back', { exact: true }).click();
  // Each button opens a dialog that has to be confirmed. The second button is offered only once
  // the medicine has been stopped.
  for (const press of ['No longer taking it', 'Taking it again?']) {
    await row.getByRole('button', { name: `Zinc: ${press}` }).click();
    await page.getByRole('dialog').getByRole('button', { name: 'Done' }).click();
  }
  // Taking it again doesn't bring back the old hours, so the row offers to set dates.
  await expect(row).toContainText('No dates');
  await row.getByRole('button', { name: 'Zinc: Set dates' }).click();
  await expect(page.locator('#treatment-set-dates').getByLabel('On specific dates')).toBeChecked();
  // Stopping leaves the old item inactive, and taking it again adds a second, active one: [false,
  // true].
  expect((await itemsOf(/^Zinc$/)).map(({ isActive }) => isActive)).toEqual([false, true]);
});

test('who looks for another name of a new treatment and gives up is asked about what was entered', async ({
  page,
  openHome,
}) => {
  await openHome(page, { hash: '#tabstrip-condition' });
  await page.locator('#tabstrip-condition-view ion-segment-button', { hasText: 'Treatments' }).click();
  await page.getByRole('button', { name: 'Add a treatment' }).click();
  await page.getByLabel('Search for a treatment...').fill('Zinc');
  await page.getByText('Add just').click();
  const details = page.locator('#create-treatment-details');
  // This tick is an entry that would be lost, so leaving has to be confirmed.
  await details.getByLabel('Recurring treatment').check();
  await details.getByRole('button', { name: 'Change' }).click();
  // A single step back from the search raises the question. "Leave" then ends the whole form and
  // returns to the list of treatments.
  await page.goBack();
  await page.getByRole('button', { name: 'Leave', exact: true }).click();
  await expect(page.getByRole('button', { name: 'Add a treatment' })).toBeVisible();
});
