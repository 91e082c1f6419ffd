/*
 * Checks what a patient shares with a doctor, and what somebody who opens the link to a share can
 * read. The tests compare the screen with the records of the service, so a setting counts as saved
 * only when both agree. Some change a record first and then open the page, which must show the new
 * state.
 */
import type { Page } from '@playwright/test';
import { Control } from './support/control';
import { expect, test } from './support/fixtures';

test.skip(({ isMobile }) => !isMobile, 'on a phone the device has the calendar');

async function openDoctor(page: Page) {
  await page.getByRole('button', { name: 'My specialists' }).click();
  await page.getByRole('button', { name: /Anna Weber/ }).click();
}

const healthData = (page: Page) => page.getByRole('combobox', { name: 'Health data' });

test('what a doctor may see is what the patient has chosen, also in a new page', async ({
  page,
  control,
  openHome,
}) => {
  // Asks the service and not the screen, and picks just the fields that the tests compare.
  const stored = async () => {
    // The first connection of the demo patient.
    const [share] = await control.records('share');
    const { dataVisibilityType, startDate, endDate, profileVisible } = share!;
    return { dataVisibilityType, startDate, endDate, profileVisible };
  };
  await openHome(page, { hash: '#tabstrip-profile' });
  await openDoctor(page);
  // The values of the list are those of `dataVisibilityType`: 1 is all data and 2 a specific
  // period.
  await expect(healthData(page)).toHaveValue('1');
  await healthData(page).selectOption('Specific period only');
  // Computed in the browser, because midnight depends on its time zone, which may differ from that
  // of the test.
  const monthStart = await page.evaluate(() => {
    const now = new Date();
    return new Date(now.getFullYear(), now.getMonth(), 1).toISOString();
  });
  await expect.poll(stored).toMatchObject({ dataVisibilityType: 2, startDate: monthStart, endDate: null });

  const end = page.locator('input[type=date]').nth(1);
  await end.fill('2031-02-03');
  // Leaving the field completes the entry, as a patient would do it.
  await end.blur();
  // With a time but no zone, the text means local midnight. The date alone would be read as
  // midnight in UTC.
  const lastDay = await page.evaluate(() => new Date('2031-02-03T00:00').toISOString());
  await expect.poll(stored).toMatchObject({ startDate: monthStart, endDate: lastDay });
  await page.getByRole('switch', { name: 'Profile data' }).click();
  await expect.poll(stored).toMatchObject({ profileVisible: false, endDate: lastDay });

  await openHome(page, { hash: '#tabstrip-profile' });
  await openDoctor(page);
  await expect(healthData(page)).toHaveValue('2');
  await expect(end).toHaveValue('2031-02-03');
  await expect(page.getByRole('switch', { name: 'Profile data' })).not.toBeChecked();

  // Without a reply of the service, the setting hasn't changed, and the screen must not show a new one.
  await control.disturb('/share/', { method: 'PUT', drop: true });
  await healthData(page).selectOption('All data');
  await page.getByRole('alertdialog').getByRole('button').click();
  await expect(healthData(page)).toHaveValue('2');
  // The record must still hold the period, just as the list has gone back to 2.
  expect(await stored()).toMatchObject({ dataVisibilityType: 2 });

  // The field for the date has the focus, and disappears together with the period.
  await end.focus();
  await healthData(page).selectOption('All data');
  await expect.poll(stored).toMatchObject({ dataVisibilityType: 1, endDate: null });
  expect(await control.received('trackClientError')).toEqual([]);
});

test('the days of a period stay the same on a page that is open over several flights', async ({
  page,
  context,
  control,
  openHome,
}) => {
  const [share] = await control.records('share');
  // 22:00 UTC on 30 November is midnight in Sofia, where 1 December begins.
  await control.changeRecord('share', share!._id, { dataVisibilityType: 2, startDate: '2026-11-30T22:00:00.000Z' });
  const devtools = await context.newCDPSession(page);
  const fly = (timezoneId: string) => devtools.send('Emulation.setTimezoneOverride', { timezoneId });
  await fly('Europe/Sofia');
  await openHome(page, { hash: '#tabstrip-profile' });
  await openDoctor(page);
  const start = page.getByRole('button', { name: 'Start date' });
  // Merely converted, the start would fall on 30 November at 17:00 in New York and at noon in
  // Honolulu. The screen must keep to 1 December everywhere.
  for (const place of ['America/New_York', 'Pacific/Auckland', 'Pacific/Honolulu', 'Europe/Sofia']) {
    await fly(place);
    // Stands for the patient returning to the page, which is its occasion to notice the new time
    // zone.
    await page.evaluate(() => dispatchEvent(new Event('focus')));
    await expect(page.locator('input[type=date]').first()).toHaveValue('2026-12-01');
    await expect(start).toHaveText('1 Dec 2026');
  }
});

test('whoever opens a doctor’s link reads what isn’t shared, and not that there is nothing', async ({
  page,
  control,
}) => {
  const [share] = await control.records('share');
  // With this type and the profile hidden, each of the rows below must read "Not shared".
  await control.changeRecord('share', share!._id, { dataVisibilityType: 3, profileVisible: false });
  for (const row of ['vitals', 'lab-results', 'images', 'family', 'history']) {
    await page.goto(`shares/${share!._id}`);
    await page.locator(`#profile-${row}`).click();
    // Vital signs and history have one more level before the text appears.
    if (row === 'vitals') await page.getByText('Pulse Rate').click();
    if (row === 'history') await page.getByText('Condition history').click();
    await expect(page.locator('.empty'), row).toHaveText('Not shared');
  }
});

test('whoever opens somebody else’s link while signed in reads all that it shows, and nothing of their own', async ({
  page,
  baseURL,
  openHome,
}) => {
  // Starts a second patient, who owns the link, beside the one that the page is signed in as.
  const owner = await Control.start(new URL(baseURL!).origin);
  const [[share], [profile]] = await Promise.all([owner.records('share'), owner.records('profile')]);
  // The first name tells the two apart: a page that showed the reader's own data would lack the
  // heading with Paula.
  await owner.changeRecord('profile', profile!._id, { firstName: 'Paula' });
  await openHome(page);
  const refused: string[] = [];
  // Listens to the whole context, so that failed replies in the viewer's window count too.
  page.context().on('response', (reply) => reply.status() >= 400 && refused.push(reply.url()));
  const open = async (row: string, name: RegExp) => {
    await page.goto(`shares/${share!._id}`);
    await expect(page.getByRole('heading', { name: 'Paula Jensen' })).toBeVisible();
    await page.locator(`#profile-${row}`).click();
    await page.getByRole('button', { name }).first().click();
  };
  await open('lab-results', /^Blood count/);
  await expect(page.locator('#lab-panel').getByText('Haemoglobin')).toBeVisible();
  await open('images', /^Discharge letter/);
  // The wait begins before the click, since the window could otherwise open unnoticed. The
  // download below is awaited in the same way.
  const viewer = page.waitForEvent('popup');
  await page.getByRole('button', { name: 'Display in viewer' }).click();
  await expect((await viewer).locator('.viewport img')).toBeVisible();
  await open('images', /Blood test/);
  const download = page.waitForEvent('download');
  await page.getByRole('button', { name: 'Download' }).click();
  expect((await download).suggestedFilename()).toBe('blood-test.pdf');
  // Doctors and vouchers are no part of what the link shows, so their rows must be missing.
  await expect(page.locator('#profile-my-doctors, #profile-vouchers')).toHaveCount(0);
  expect(refused).toEqual([]);
});
