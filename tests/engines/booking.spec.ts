/*
 * Walks from the list of specialties to a booking that is ready to confirm, then goes back one
 * view at a time. A view counts as restored when something that stood in it before can be found
 * again: the times, the doctor's booking button, the entry in the list. No booking is confirmed,
 * because the test waits for "Book" without pressing it.
 */
import { expect, test } from '../support/engines/fixtures';

test('each step back out of a booking shows what stood there before', async ({ control, isIPhone, isMobile, tab }) => {
  await tab.goto(control.openAddress(`/m/${isMobile ? '' : '?desktop=1'}`));
  // On an iPhone, the application offers a card for the Wallet first.
  if (isIPhone) await tab.getByRole('button', { name: 'Cancel' }).click();
  await tab.getByRole('button', { name: 'Cardiology' }).click();
  await tab.locator('#find-doctor').getByText('Dr. Anna Weber').click();
  const doctor = tab.locator('#found-verified-doctor');
  await doctor.getByRole('button', { name: 'Book an appointment' }).click();
  const booking = tab.frameLocator('#open-booking iframe');
  await booking.locator('.times button').first().click();
  await booking.getByRole('button', { name: 'Book' }).waitFor();

  // This link lies in the page around the iframe, so its first press has to undo a step inside the
  // frame and its second has to leave the booking.
  const back = tab.locator('#open-booking').getByRole('link', { name: 'Back' });
  await back.click();
  await booking.locator('.times button').first().waitFor();
  await back.click();
  await doctor.getByRole('button', { name: 'Book an appointment' }).waitFor();
  await doctor.getByRole('link', { name: 'Back' }).click();
  await tab.locator('#find-doctor').getByText('Dr. Anna Weber').waitFor();
  expect(await tab.evaluate(() => location.hash)).toBe('#find-doctor');
});
