/*
 * Carries measurements both ways between the application and a second page that plays the phone's
 * health data. Values entered there have to reach the patient's record, even if they were taken
 * without a connection, and a weight typed in the application has to appear there.
 */
import { phones } from '../support/addresses';
import { expect, test } from '../support/fixtures';
import { startOnPhone } from '../support/phone-buttons';

test('what the phone measures on the way is in the record, and what is typed there is on the phone', async ({
  context,
  control,
  page,
}) => {
  const health = await context.newPage();
  await health.goto(`${phones.ios}health`);
  // Fills in all the values and presses Enter once, in the first field, so that systolic and
  // diastolic go in as one measurement.
  const measure = async (...values: [name: string, value: string][]) => {
    for (const [name, value] of values) await health.getByLabel(name).fill(value);
    await health.getByLabel(values[0]![0]).press('Enter');
  };
  const openVitals = () => page.locator('#sectionTabStrip [data-section=profile]').click();
  const row = (name: string) => page.getByRole('button', { name: new RegExp(`^${name}`) });

  await startOnPhone(page, 'ios', control);
  await openVitals();
  await measure(['Pulse', '61']);
  await expect(row('Pulse Rate')).toContainText('61 bpm');
  // Applies to every page of the context, so both the application and the health page are offline.
  await context.setOffline(true);
  await measure(['Systolic', '182'], ['Diastolic', '108']);
  // The later of the two readings has to win: the row and the record are expected to hold 131/84,
  // not 182/108.
  await measure(['Systolic', '131'], ['Diastolic', '84']);
  // Leaves the application before the connection returns, so it is the new start that has to fetch
  // what was measured meanwhile.
  await page.goto('about:blank');
  await context.setOffline(false);
  await startOnPhone(page, 'ios', control);
  await openVitals();
  await expect(row('Blood Pressure')).toContainText('131/84');
  await expect
    .poll(() => control.records('profile'))
    .toMatchObject([{ bloodPressure: { systolic: 131, diastolic: 84 } }]);

  await row('Weight').click();
  await page.locator('#vital-details').getByRole('button', { name: 'Add' }).click();
  await page.locator('#add-weight').getByLabel('Weight', { exact: true }).fill('71,5');
  await page.keyboard.press('Enter');
  // The comma that was typed comes back as a point, 71,5 as 71.5. `\s` also accepts a non-breaking
  // space before the unit.
  await expect(page.locator('#lastReading')).toHaveText(/^71\.5\skg$/);
  await expect(health.getByRole('row', { name: /Weight 71\.5 kg Vemora/ })).toBeVisible();
});
