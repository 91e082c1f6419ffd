/*
 * Follows a patient through the waiting room, from too early an arrival to the doctor's call. The
 * appointment is written into the record that patient and doctor share, first far ahead and then
 * close by, while the page stays open. What the page shows is compared with what the server
 * received.
 */
import { expect, test } from './support/fixtures';

test.skip(({ isMobile }) => isMobile, 'the size of the page makes no difference');

test('the patient waits for an appointment that is moved ahead meanwhile, and the doctor knows', async ({
  page,
  control,
  openHome,
}) => {
  // Turns off the doctor's own reactions, so that they call only when the test says so.
  await control.change({ answerTime: 0 });
  const shares = await control.records('share');
  const share = shares.find(({ isGroupChat }) => !isGroupChat)!;
  // Sets the appointment to the given number of minutes from now. It replaces the list, so there
  // is one appointment at a time, with the same ids.
  const book = (minutes: number) => {
    const aptDate = new Date(Date.now() + minutes * 60_000).toISOString();
    return control.changeRecord('share', share._id, { ordavioAppointments: [{ aptId: '1', od_id: '1', aptDate }] });
  };
  // The room opens 10 minutes before: 60 minutes ahead it is still closed, 5 minutes ahead it is
  // open.
  await book(60);
  await openHome(page, { hash: '#tabstrip-messages' });
  await page.locator('#tabstrip-messages .thread-row').first().click();
  await page.locator('#doctor-thread').getByRole('button', { name: 'Join', exact: true }).click();
  const room = page.locator('#waiting-room');
  await expect(room.getByText('The waiting room will open 10 minutes before')).toBeVisible();
  await book(5);
  // The message comes after the change, so the new time is already stored when the page hears from
  // the doctor.
  await control.doctorWrites({ shareId: share._id });
  await expect(room.getByText('Please wait here, your specialist knows you are waiting')).toBeVisible();
  // The doctor is to be told once; a second notice would make the length 2.
  await expect.poll(async () => (await control.received('patientWaiting')).length).toBe(1);
  await control.doctorWrites({ shareId: share._id, kind: 'call' });
  await expect(room.getByRole('button', { name: 'Start video call' })).toBeVisible();
  await room.getByText('Close').click();
  await expect(page.locator('#doctor-thread')).toBeVisible();
  // After a reload, no notification announces the call again, so the conversation must offer it.
  await page.reload();
  await expect(page.locator('.join-call').getByRole('button', { name: 'Start video call' })).toBeVisible();
});
