/*
 * Plays one patient's appointments through a whole conversation, with the device in one time zone
 * and the patient's profile in another. The records are prepared before the page opens, then the
 * page must show the later appointment in the profile's zone and let the patient join the near
 * one.
 */
import { expect, test } from './support/fixtures';

// Time zone whose clocks skip the hour from three to four in spring.
test.use({ timezoneId: 'Europe/Sofia' });
test.skip(({ isMobile }) => isMobile, 'the size of the page makes no difference');

/** Returns half past three in India on the morning on which Europe's clocks are set forward. Clocks in Sofia never show
 *  that time. */
function nextChange(): Date {
  const day = new Date(Date.UTC(new Date().getUTCFullYear() + 1, 2, 31));
  // Steps back to the last Sunday of March. If the 31st is a Wednesday, getUTCDay() is 3 and the
  // result is the 28th; if it is a Sunday, 0 is taken off.
  day.setUTCDate(31 - day.getUTCDay());
  return new Date(day.getTime() - 2 * 3_600_000);
}

test('appointments are read in the patient’s own zone, and begin at their moment', async ({
  page,
  control,
  openHome,
}) => {
  await page.route('**/config.js', async (route) => {
    const response = await route.fetch();
    const settings = 'window.featuresConfig = { ...window.featuresConfig, timezoneSupport: true };';
    await route.fulfill({ response, body: `${await response.text()}\n${settings}` });
  });
  await control.change({ customData: { profileTimezone: 'Asia/Kolkata' }, answerTime: 0 });
  const [share] = await control.records('share');
  const later = { aptId: '2', od_id: '2', aptDate: nextChange().toISOString() };
  const now = { aptId: '1', od_id: '1', aptDate: new Date(Date.now() + 5 * 60_000).toISOString() };
  // The later appointment comes first in the list, so taking the first entry as the next one would
  // fail.
  await control.changeRecord('share', share!._id, { ordavioAppointments: [later, now] });
  const customMessageData = { messageTemplateId: 'appointment-card', ordavioApt: later };
  await control.doctorWrites({ fields: { customMessageData }, isSilent: true });
  await openHome(page, { hash: '#tabstrip-messages' });
  await page.locator('#tabstrip-messages .thread-row').first().click();
  const thread = page.locator('#doctor-thread');
  await expect(thread.locator('.appointment').last()).toContainText(/Sun, \d+ March, 03:30/);
  await expect(thread.locator('.strip')).toContainText(/Kolkata/);
  await thread.getByRole('button', { name: 'Join', exact: true }).click();
  await expect(page.locator('#waiting-room')).toContainText('Please wait here, your specialist knows you are waiting');
});
