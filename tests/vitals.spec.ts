/*
 * Checks how a weight and its unit are entered and stored in the profile, also when storing fails
 * or is slow. Both tests go through the list of vitals to the details of the weight and on to the
 * form that adds one. The first follows a single value from typing to the stored record and then
 * changes the family member. The second holds back the requests that store a unit and looks at the
 * choice meanwhile.
 */
import type { Locator, Page } from '@playwright/test';
import { expect, test } from './support/fixtures';

test.skip(({ isMobile }) => isMobile, 'The size of the page makes no difference.');

const list = (page: Page) => page.locator('#tabstrip-profile-vitals');
const details = (page: Page) => page.locator('#vital-details');
const form = (page: Page) => page.locator('#add-weight');

async function openWeight(page: Page) {
  await page.locator('#profile-vitals').click();
  await list(page)
    .getByRole('button', { name: /^Weight/ })
    .click();
  await expect(details(page).getByRole('img', { name: 'Weight' })).toBeVisible();
}

test('a weight is entered in pounds after all, and is there when the connection is', async ({
  page,
  control,
  openHome,
}) => {
  await openHome(page, { hash: '#tabstrip-profile' });
  await openWeight(page);
  await details(page).getByRole('button', { name: 'Add' }).click();
  const entry = form(page).getByLabel('Weight', { exact: true });
  await expect(entry).toBeFocused();
  await page.keyboard.type('70');
  await form(page).getByRole('radio', { name: 'lb' }).click();
  // The number typed is converted with the unit: 70 kg / 0.45359237 = 154.32 lb.
  await expect(entry).toHaveValue('154.32');
  // The button is disabled while the chosen unit is being stored.
  await expect(form(page).getByRole('button', { name: 'Add' })).toBeEnabled();
  // 900 is above the limit of 800 lb, so the form must refuse it and stay open for the next value.
  await entry.fill('900');
  await entry.press('Enter');
  await expect(form(page).getByRole('alert')).toHaveText('Please enter a value between 0 and 800 lb');

  await control.disturb('/profile/', { method: 'PUT', status: 500 });
  await entry.fill('155');
  await entry.press('Enter');
  await expect(page.getByText('You are currently offline.')).toBeVisible();
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  // The failed attempt must leave the number in the field, so that Enter alone sends it again.
  await expect(entry).toHaveValue('155');
  await entry.press('Enter');
  await expect(details(page).locator('#lastReading')).toHaveText(/^155\.0\slb$/);
  await details(page).getByText('Values as a table').click();
  await expect(details(page).getByRole('row').last()).toContainText('155');
  // An array must match in length too: the refused 900 and the failed attempt may not have left
  // records of their own.
  expect(await control.records('profile')).toMatchObject([{ weight: 155, weightUnit: 0 }]);

  // Each family member has their own weight and height.
  await page.goBack();
  await page.goBack();
  await page.getByRole('button', { name: 'Sofie' }).click();
  await page.locator('#profile-vitals').click();
  await expect(list(page).locator('.profile-indicator')).toContainText('Sofie');
  await expect(list(page).locator('#weightLabel')).toHaveText(/^54\skg$/);
  await list(page)
    .getByRole('button', { name: /^Height/ })
    .click();
  await expect(page.locator('#profile-family-member').getByLabel('Height, cm')).toBeFocused();
});

test('while a unit is being stored, no other one is marked', async ({ page, openHome }) => {
  await openHome(page, { hash: '#tabstrip-profile' });
  await openWeight(page);
  // Replaced by the resolver of the PUT that is held, so that calling it lets this request go on
  // to the server. Requests with other methods pass at once.
  let store = () => {};
  await page.route('**/profile/**', async (route) => {
    const isHeld = route.request().method() === 'PUT';
    if (isHeld)
      await new Promise<void>((resolve) => {
        store = resolve;
      });
    await route.continue();
  });
  const chooseTwice = async (screen: Locator, first: string, second: string) => {
    const chosen = screen.getByRole('radio', { name: first });
    await chosen.click();
    await screen.getByRole('radio', { name: second }).click();
    await expect(chosen).toBeChecked();
    // An arrow key normally moves the choice within a group of radio buttons, so the keyboard is
    // tried as well as the mouse. Neither may move the mark or the focus while the first choice is
    // on its way.
    await chosen.press('ArrowDown');
    await expect(chosen).toBeChecked();
    await expect(chosen).toBeFocused();
  };
  await chooseTwice(details(page), 'lb', 'kg');
  store();
  await details(page).getByRole('button', { name: 'Add' }).click();
  // The unit is lb by now, so the order is turned round: the first click has to be a real change,
  // or no request would be held.
  await chooseTwice(form(page), 'kg', 'lb');
});
