import type { Condition } from '../src/records';
import { Control } from './support/control';
import { test as base, expect } from './support/fixtures';

const test = base.extend({
  control: async ({ baseURL }, use) => {
    const illnesses = { active: 2, past: 40, symptoms: 2 };
    await use(await Control.start(new URL(baseURL!).origin, { illnesses }));
  },
});
test.skip(({ isMobile }) => !isMobile, 'the size of the page makes no difference');

test('a condition with a symptom and a note is added, ended, back again and deleted', async ({
  page,
  control,
  openHome,
}) => {
  const conditions = async () => (await control.records('condition')) as unknown as Condition[];
  const find = async (name: string) => (await conditions()).filter((condition) => condition.name === name);
  const press = (name: string | RegExp) => page.getByRole('button', { name }).click();
  const shown = page.locator('#tabstrip-condition-view');
  await openHome(page, { hash: '#tabstrip-condition' });
  await expect(shown.getByRole('heading', { name: 'Condition 1' }).first()).toBeVisible();
  await shown.getByRole('button', { name: 'Conditions' }).click();
  const list = page.locator('#tabstrip-condition');
  await list.getByRole('button', { name: 'Add condition' }).click();

  await page.getByLabel('Search for condition...').fill('bronch');
  await page.getByText('Acute bronchitis').click();
  await press('Next');
  await page.locator('#create-condition-symptoms').getByText('Add a symptom').click();
  await page.getByLabel('Search for a symptom...').fill('Rattle <img src=x onerror=alert(1)>');
  await press(/^Add just/);
  await press('Next');
  await control.disturb('createFullCondition', { status: 500 });
  const finish = page.locator('#create-condition-treatments').getByRole('button', { name: 'Done' });
  await finish.click();
  await press(/^OK$/);
  await finish.click();
  await expect(shown.getByRole('heading', { name: 'Acute bronchitis' }).first()).toBeVisible();
  await expect(shown.getByText('Rattle <img src=x onerror=alert(1)>', { exact: true })).toBeVisible();
  expect(await find('Acute bronchitis')).toHaveLength(1);

  await shown.locator('ion-segment-button', { hasText: 'Notes' }).click();
  await press('Add a note');
  await page.getByLabel('Type your note...').fill('Worse at night');
  await control.disturb('note/', { status: 500 });
  await press('Save');
  await press(/^OK$/);
  await expect(page.getByLabel('Type your note...')).toHaveValue('Worse at night');
  await press('Save');
  await expect(shown.getByText('Worse at night', { exact: true })).toBeVisible();

  await shown.getByRole('button', { name: 'More actions' }).click();
  await press('No longer observed');
  await page.getByLabel('Yesterday').check();
  await press('Done');
  const past = list.locator('#oldConditionsGroup').getByRole('listitem').filter({ hasText: 'Acute bronchitis' });
  await past.click();
  await expect(shown.getByText('This condition is no longer observed')).toBeVisible();
  await shown.getByRole('button', { name: 'More actions' }).click();
  await press('Occurring again');
  await press('Done');
  await expect(shown.locator('#conditionSeverityButton')).toHaveText(/Medium/);
  expect((await find('Acute bronchitis')).map(({ isActive }) => isActive)).toEqual([false, true]);

  await shown.getByRole('button', { name: 'More actions' }).click();
  await press(/^Delete$/);
  await press(/^OK$/);
  await expect(list.getByText('Acute bronchitis', { exact: true })).toHaveCount(1);
  await expect.poll(async () => (await find('Acute bronchitis')).map(({ isActive }) => isActive)).toEqual([false]);
});

test('a refused change is taken back although another condition is open by then', async ({
  page,
  control,
  openHome,
}) => {
  await openHome(page, { hash: '#tabstrip-condition' });
  const shown = page.locator('#tabstrip-condition-view');
  const severity = shown.locator('#conditionSeverityButton');
  await expect(severity).toHaveText(/Medium/);
  await control.disturb('condition/', { status: 500, delay: 1500 });
  await severity.click();
  await page.getByRole('button', { name: 'Very High' }).click();
  await expect(severity).toHaveText(/Very High/);
  await shown.getByRole('button', { name: 'Conditions' }).click();
  await page.locator('#activeConditionsList').getByText('Condition 2', { exact: true }).click();
  await expect(severity).toHaveText(/Medium/);
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  await expect(severity).toHaveText(/Medium/);
  await shown.getByRole('button', { name: 'Conditions' }).click();
  await page.locator('#activeConditionsList').getByText('Condition 1', { exact: true }).click();
  await expect(severity).toHaveText(/Medium/);
});

test('past conditions come by pages, and a search looks through all of them', async ({ page, openHome }) => {
  await openHome(page, { hash: '#tabstrip-condition' });
  await page.locator('#tabstrip-condition-view').getByRole('button', { name: 'Conditions' }).click();
  const past = page.locator('#oldConditionsList .list-row');
  await expect(past).toHaveCount(5);
  await page.getByRole('button', { name: 'Press to load more' }).click();
  await expect(past).toHaveCount(10);
  const search = page.getByLabel('Search past conditions');
  for (const [text, count] of [
    ['past condition 39', 1],
    ['(', 0],
  ] as const) {
    await search.fill(text);
    await search.press('Enter');
    await expect(past).toHaveCount(count);
  }
  await expect(page.getByText('There are no matching conditions')).toBeVisible();
  await search.fill('');
  await search.press('Enter');
  await expect(past).toHaveCount(10);
});
