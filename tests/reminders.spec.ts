/*
 * Checks on the phone's layout how reminders for medicines are answered, moved and removed. The
 * tests act through the list of reminders and compare it with the treatment record on the service.
 * Some change that record or the connection behind the page's back, or move the browser to another
 * time zone, and expect an open page to follow. The shared `control` prepares one medicine with
 * four doses a day, two days of which were forgotten.
 */
import type { Page } from '@playwright/test';
import type { Treatment } from '../src/records';
import { Control } from './support/control';
import { test as base, expect } from './support/fixtures';
import { insideThePhone, raiseOnPhone } from './support/phone';

/**
 * Replaces the shared fixture, so each test here starts with known doses. The counts below depend
 * on these numbers.
 */
const test = base.extend({
  control: async ({ baseURL }, use) => {
    const illnesses = { active: 1, medicines: 1, timesADay: 4, days: 10, forgotten: 2 };
    await use(await Control.start(new URL(baseURL!).origin, { illnesses }));
  },
});
test.skip(({ isMobile }) => !isMobile, 'the size of the page makes no difference');

const list = (page: Page) => page.locator('#main-reminders-default');
const open = (page: Page) =>
  page
    .locator('#tabstrip-condition-view')
    .getByRole('button', { name: /^Reminders/ })
    .click();
const take = (page: Page) => list(page).getByRole('button', { name: /^Take/ });

test('doses answered at once in two windows are all recorded, and a refused one is open again', async ({
  page,
  context,
  control,
  openHome,
}) => {
  // Returns how many doses are recorded. It also fails when a time occurs twice, so it checks for
  // duplicates whenever it is called, including while polling.
  const answers = async () => {
    const [treatment] = (await control.records('treatment')) as unknown as Treatment[];
    const times = treatment!.items[0]!.pastTimes!.map(({ assignedDate }) => assignedDate);
    expect(new Set(times).size).toBe(times.length);
    return times.length;
  };
  const other = await context.newPage();
  // Both windows load the list before anything is answered, so each starts from the same state.
  for (const window of [page, other]) {
    await openHome(window, { hash: '#tabstrip-condition' });
    await open(window);
    // There are four doses a day: today's, and those of two days that were forgotten.
    await expect(take(window)).toHaveCount(12);
  }
  const before = await answers();
  // The delay keeps the first answers on their way while others are given, so saves from both
  // windows overlap. An answer that overwrites the whole record would lose some of them.
  await control.disturb('treatmentItem/', { delay: 1500 });
  for (let time = 0; time < 3; time++) await take(page).first().click();
  // This window takes from the end of the list and the other from its start, so no dose is
  // answered in both.
  for (let time = 0; time < 2; time++) await take(other).last().click();
  // Three doses were answered here. A slow page may already know of those from the other window.
  await expect.poll(() => take(page).count()).toBeLessThanOrEqual(9);
  // Three answers from one window and two from the other must all be added.
  await expect.poll(answers).toBe(before + 5);

  const tab = page.locator('#sectionTabStrip [data-section=condition]');
  // The refused answer must not count. Of 12 doses 5 are recorded, so after the reload the tab
  // shows 7 open ones.
  await control.disturb('treatmentItem/', { status: 400 });
  await take(page).first().click();
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  expect(await answers()).toBe(before + 5);
  await page.reload();
  await expect(tab).toContainText('7');
});

test('a weekly dose that was taken isn’t asked for again after a flight, on a page that stays open', async ({
  page,
  context,
  control,
  openHome,
}) => {
  const devtools = await context.newCDPSession(page);
  // Changes the time zone and then raises `focus`, as when the patient returns to the page. The
  // page is not reloaded, so it must work out its times again by itself.
  const fly = async (timezoneId: string) => {
    await devtools.send('Emulation.setTimezoneOverride', { timezoneId });
    await page.evaluate(() => dispatchEvent(new Event('focus')));
  };
  const dose = new Date(Date.now() - 3_600_000);
  // Gives the same instant as a clock in that zone shows it: in winter, 08:00 UTC is 10:00 in
  // Sofia, 03:00 in New York and 13:30 in Kolkata.
  const hourIn = (timeZone: string) =>
    new Intl.DateTimeFormat('en-GB', { timeZone, hour: '2-digit', minute: '2-digit' }).format(dose);
  const [treatment] = (await control.records('treatment')) as unknown as Treatment[];
  const [item] = treatment!.items;
  // The weekday must be Sofia's and not that of the test machine: late on Sunday at 23:30 UTC it
  // is already Monday there, so `getDay` gives 1.
  const day = new Date(dose.toLocaleString('en', { timeZone: 'Europe/Sofia' })).getDay();
  const recurrence = { ...item!.recurrence, patternType: 2, weeklyDays: [day] };
  // The dose was due an hour ago and nothing is recorded as taken, so exactly this one is offered.
  const weekly = { ...item, scheduledTimes: [dose.toISOString()], recurrence, pastTimes: [] };
  await control.changeRecord('treatment', treatment!._id, { items: [weekly] });

  await fly('Europe/Sofia');
  await openHome(page, { hash: '#tabstrip-condition' });
  await open(page);
  await take(page).click();
  // Waits until the service has the answer, so that the flights start from a recorded dose.
  await expect.poll(async () => JSON.stringify(await control.records('treatment'))).toContain('"isSkipped":false');
  await list(page).locator('ion-segment-button', { hasText: 'Reminders' }).click();
  await expect(list(page).getByText(hourIn('Europe/Sofia'))).toBeVisible();
  // The zones lie west and east of Sofia, one of them with a half-hour offset, so the local date
  // of the dose may change as well. It must not be offered again in any of them.
  for (const place of ['America/New_York', 'Asia/Kolkata', 'Pacific/Auckland']) {
    await fly(place);
    await expect(list(page).getByText(hourIn(place))).toBeVisible();
    await list(page).locator('ion-segment-button', { hasText: 'To do' }).click();
    await expect(list(page).getByText('You are all set!')).toBeVisible();
    await expect(take(page)).toHaveCount(0);
    await list(page).locator('ion-segment-button', { hasText: 'Reminders' }).click();
  }
});

test('without its last schedule a reminder leads back to an empty list, and the medicine stays', async ({
  page,
  control,
  openHome,
}) => {
  await openHome(page, { hash: '#tabstrip-condition' });
  await open(page);
  await list(page).locator('ion-segment-button', { hasText: 'Reminders' }).click();
  await list(page).getByText('Medicine 1').click();
  const reminder = page.locator('#main-reminders-view');
  await reminder.getByRole('button', { name: 'More actions' }).click();
  await page.getByRole('button', { name: 'Complete all dates' }).click();
  // One entry for each of the four daily doses.
  await expect(reminder.getByText('Taken')).toHaveCount(4);
  await reminder.getByRole('button', { name: 'More actions' }).click();
  await page.getByRole('button', { name: 'Delete', exact: true }).click();
  await expect(page.getByText('Reminders for treatments will appear here').first()).toBeVisible();
  // Deleting removes the dates but not the medicine, which stays active with an empty schedule.
  // The record is polled because the screen may change before the save has finished.
  await expect
    .poll(async () => ((await control.records('treatment')) as unknown as Treatment[])[0]!.items)
    .toMatchObject([{ name: 'Medicine 1', isActive: true, scheduledTimes: [] }]);

  // Another device sets new dates for the medicine.
  const [{ _id, items }] = (await control.records('treatment')) as unknown as [Treatment];
  const scheduledTimes = [new Date(Date.now() - 3_600_000).toISOString()];
  await control.changeRecord('treatment', _id, { items: [{ ...items[0], scheduledTimes }] });
  // The list was empty until now. Losing and regaining the connection gives the open page the
  // occasion to pick up the changed record, without which the next click would find no medicine.
  for (const isOffline of [true, false]) await page.context().setOffline(isOffline);
  await list(page).getByText('Medicine 1').click();
  await reminder.getByRole('button', { name: 'More actions' }).click();
  await page.getByRole('button', { name: 'Change dates' }).click();
  const dates = page.locator('#treatment-set-dates');
  // Removes the only date through the dialog, the second way to end up without a schedule. Back
  // must then lead to the empty list, and from there to the section.
  await dates.getByRole('button', { name: 'Delete 1' }).click();
  await dates.getByRole('button', { name: 'Done' }).click();
  await reminder.getByRole('link', { name: 'Back' }).click();
  await expect(list(page).getByText('Reminders for treatments will appear here')).toBeVisible();
  await list(page).getByRole('link', { name: 'Back' }).click();
  await expect(page.locator('#tabstrip-condition-view')).toBeVisible();
});

test('a notification on the phone leads to what is due from another section', async ({ page, openHome }) => {
  await insideThePhone(page);
  await openHome(page, { hash: '#tabstrip-profile' });
  await expect(page.locator('#tabstrip-profile')).toBeVisible();
  // The notification is raised as if it was opened from outside the application, while the profile
  // is on the screen.
  await raiseOnPhone(page, 'notification', { additionalData: { type: 'treatmentReminder', foreground: false } });
  await expect(take(page).first()).toBeVisible();
  await list(page).getByRole('link', { name: 'Back' }).click();
  // Back returns to the section where the patient was, not to the one that the reminders belong
  // to.
  await expect(page.locator('#tabstrip-profile')).toBeVisible();
});
