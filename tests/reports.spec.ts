/*
 * Opens the reports of a health record at phone size, and checks that reading them leaves the
 * stored conditions and treatments unchanged and that a failed report returns to the view it came
 * from. Both tests enter at a hash through openHome, press buttons inside a named view and leave
 * with goBack, so each step relies on the view before it being open. The control fixture supplies
 * the stored records and makes requests fail.
 */
import { expect, test } from './support/fixtures';
import { goBack, press, view } from './support/steps';

test.skip(({ isMobile }) => !isMobile, 'the size of the page makes no difference');

const PICKER = 'tabstrip-profile-report-picker';
const HISTORY = 'conditions-history-report';
const INSIGHTS = 'condition-insights-report';

test('the reports tell of two years and change nothing', async ({ page, control, openHome }) => {
  const records = async () => [await control.records('condition'), await control.records('treatment')];
  const before = await records();
  await openHome(page, { hash: '#tabstrip-profile' });
  await page.locator('#profile-history').click();

  await press(page, PICKER, 'Condition history');
  const history = view(page, HISTORY);
  await expect(history.getByRole('heading', { name: 'High blood pressure' })).toBeVisible();
  await press(page, HISTORY, 'Filter history');
  const options = view(page, `${HISTORY}-options`);
  await options.getByLabel('Condition', { exact: true }).selectOption('Underactive thyroid');
  await options.getByLabel('Oldest on top').check();
  await press(page, `${HISTORY}-options`, 'Done');
  await expect(history.getByRole('listitem').first()).toContainText('Condition created');
  const rows = history.getByRole('listitem');
  // Counted before the press, because the poll below needs a number to exceed.
  const shown = await rows.count();
  await press(page, HISTORY, 'Show more');
  await expect.poll(() => rows.count()).toBeGreaterThan(shown);
  await goBack(page, HISTORY);

  // Each entry holds a button of the picker, the view it opens and a text expected there. The
  // picker must be showing again before the next round.
  for (const [name, id, seen] of [
    ['Condition density', 'condition-density-report', 'Health conditions peaks'],
    ['Symptom frequency', 'symptom-frequency-report', 'Fatigue'],
    ['Treatment efficiency', 'treatment-efficiency-report', 'for Underactive thyroid'],
  ] as const) {
    await press(page, PICKER, name);
    await expect(view(page, id).getByText(seen).first()).toBeVisible();
    await goBack(page, id);
  }
  expect(await records()).toEqual(before);
});

test('a report that can’t be read leads back to where it was opened', async ({ page, control, openHome }) => {
  await openHome(page, { hash: '#tabstrip-condition' });
  const condition = 'tabstrip-condition-view';
  await press(page, condition, 'Insights');
  const insights = view(page, INSIGHTS);
  // Awaited first, so that the missing filter button is judged on a report that has been drawn.
  await expect(insights.getByRole('img', { name: 'Symptoms' })).toBeVisible();
  await expect(insights.getByRole('button', { name: 'Filter insights' })).toHaveCount(0);
  await goBack(page, INSIGHTS);

  // Ends on the condition view, where the second call finds the History button again.
  const expectWayBack = async () => {
    await press(page, condition, 'History');
    await expect(page.getByText('You are currently offline.')).toBeVisible();
    await page.getByRole('button', { name: 'OK', exact: true }).click();
    await expect(view(page, condition)).toBeVisible();
  };
  await control.disturb('/action/', { status: 500 });
  await expectWayBack();
  await page.context().setOffline(true);
  await expectWayBack();
});
