/*
 * Books, moves, cancels and confirms appointments through the application, with the booking
 * partner's pages running in a frame inside it. Much of the checking concerns the browser's
 * history, because steps inside the frame and steps of the application share one way back. The
 * tests compare what the page shows with the records and requests that the control object returns
 * from the service. Presses are doubled in places to show that one action has one effect.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './support/fixtures';
import { insideThePhone, raiseOnPhone } from './support/phone';

/** Returns the booking partner's page in one of the application's views. */
const partner = (page: Page, view: string) => page.frameLocator(`#${view} iframe`);

/** Goes back as the browser's own button does. Playwright's function would wait for a new page, but this step may be
 *  inside a frame. */
const goBack = (page: Page) => page.evaluate(() => history.back());

/**
 * The name must be exact: otherwise Playwright looks for a part of the name and ignores case, and
 * "Book an appointment" also contains "ok".
 */
const closeMessage = (page: Page) => page.getByRole('button', { name: 'OK', exact: true }).click();

test('an appointment is booked from the search, stands in the conversation, is moved and cancelled', async ({
  page,
  control,
  openHome,
}) => {
  test.slow();
  // Reads the appointments from the service's records, not from the page. A share without any
  // counts as an empty list, so the result is one flat list over all conversations.
  const booked = async () => {
    const shares = (await control.records('share')) as { ordavioAppointments?: { aptCanceled?: boolean }[] }[];
    return shares.flatMap(({ ordavioAppointments = [] }) => ordavioAppointments);
  };
  await openHome(page);
  // Notifications about the appointment may cover the bar at any moment, so they take no presses here.
  await page.addStyleTag({ content: '.popup-area, .popup-area * { pointer-events: none !important; }' });
  await page.getByRole('button', { name: 'Search by name' }).click();
  await page.locator('#searchDoctorByName_find-doctor').fill('Anna Web');
  await page.locator('#find-doctor').getByText('Dr. Anna Weber').click();
  const doctor = page.locator('#found-verified-doctor');
  await doctor.getByRole('button', { name: 'Book an appointment' }).click();

  const booking = partner(page, 'open-booking');
  await booking.locator('.times button').first().click();
  await expect(booking.getByRole('button', { name: 'Book' })).toBeVisible();
  // Going back from the confirmation must lead to the times in the same frame, where one can be
  // chosen again.
  await goBack(page);
  await booking.locator('.times button').first().click();
  // The second press must not book again. The single record expected below proves it.
  await booking.getByRole('button', { name: 'Book' }).dblclick();
  await expect(page.getByText('You have successfully booked an appointment')).toBeVisible();
  await closeMessage(page);
  await expect(doctor).toBeVisible();
  expect(await booked()).toHaveLength(1);
  // The pages inside the frame must no longer be steps of the history.
  await goBack(page);
  await expect(page.locator('#find-doctor')).toBeVisible();
  await goBack(page);
  await expect(page.locator('#tabstrip-search')).toBeVisible();

  await page.locator('[data-section=messages]').click();
  await page
    .locator('#tabstrip-messages')
    .getByRole('button', { name: /Anna Weber/ })
    .click();
  const thread = page.locator('#doctor-thread');
  const card = thread.locator('.appointment').last();
  const time = card.locator('.time');
  // Kept from before the move, to show at the end that the card has taken over the new time.
  const before = await time.textContent();
  await card.getByRole('button', { name: 'Manage' }).click();
  await booking.getByRole('button', { name: 'Move' }).click();
  // The booking took the first free time, so the last one makes the move a real change.
  await booking.locator('.times button').last().click();
  await booking.getByRole('button', { name: 'Yes, move it' }).click();
  await expect(booking.getByText('Your appointment has been moved.')).toBeVisible();
  // Goes back through each page in the frame, and then out of it.
  const back = page.locator('#open-booking').getByRole('link', { name: 'Back' });
  // The wait begins before the press, because the frame could otherwise have changed its page
  // before anybody listens.
  const step = page.waitForEvent('framenavigated');
  // The previous page is already visible when the second half of the double press arrives. It must ignore that.
  await back.dblclick({ delay: 350 });
  await step;
  await expect(booking.getByRole('heading', { name: 'Choose another time' })).toBeVisible();
  // The same heading is expected after two steps back in a row. It takes a third to reach the page
  // that offers the cancellation.
  await goBack(page);
  await expect(booking.getByRole('heading', { name: 'Choose another time' })).toBeVisible();
  await goBack(page);
  await booking.getByText('Cancel the appointment').click();
  await booking.getByRole('button', { name: 'Yes, cancel it' }).click();
  await expect(booking.getByText('Cancelled')).toBeVisible();
  await back.click();
  await expect(card).toContainText('Cancelled');
  await expect(time).not.toHaveText(before!);
  // Moving and cancelling must change the one existing record. A second entry in the list would
  // fail here as well.
  expect(await booked()).toEqual([expect.objectContaining({ aptCanceled: true })]);
});

// The second round hides `window.navigation` before the application's scripts run, so that the way
// back must also work without that interface.
for (const browser of ['a new browser', 'one that doesn’t know its way over frames'])
  test(`a booking that was left by a press on a tab is no step of the way back in ${browser}`, async ({
    page,
    openHome,
    isMobile,
  }) => {
    test.skip(isMobile, 'There it covers the tabs.');
    if (browser !== 'a new browser')
      await page.addInitScript(() => Object.defineProperty(window, 'navigation', { value: undefined }));
    await openHome(page, { hash: '#tabstrip-messages' });
    await expect(page.locator('#tabstrip-messages .thread-row').first()).toBeVisible();
    const booking = partner(page, 'open-booking');
    const chooseTime = async () => {
      // Runs as text inside the page, where `$ms` is a global, and opens the booking without the
      // way through the search.
      await page.evaluate(`$ms.getModuleByName('calendars').openBookingPath('/doctor/5f0000000000000000000001')`);
      await booking.locator('.times button').first().click();
    };
    // The first booking is completed and the second is left at its last question. Both have added
    // steps inside the frame by the time the tab is pressed.
    await chooseTime();
    await booking.getByRole('button', { name: 'Book' }).click();
    await closeMessage(page);
    await expect(page.locator('#tabstrip-messages')).toBeVisible();
    await chooseTime();
    await expect(booking.getByRole('button', { name: 'Book' })).toBeVisible();
    await page.locator('[data-section=profile]').click();
    await expect(page.locator('#tabstrip-profile')).toBeVisible();
    // A single step must lead from the profile to the messages. If the abandoned booking were
    // still in the history, this would open it again.
    await goBack(page);
    await expect(page.locator('#tabstrip-messages')).toBeVisible();
  });

test('a link asks to confirm an appointment, and later leads to its conversation', async ({
  page,
  control,
  openHome,
  isMobile,
}) => {
  test.skip(!isMobile, 'only the phone gets such links');
  const [profile] = await control.records('profile');
  // Without a stored number the screen has to ask for one, and the test can then check what is
  // saved.
  await control.changeRecord('profile', profile!._id, { patientPhone: null });
  await insideThePhone(page);
  await openHome(page);
  // The same link is followed twice: first it opens the question, and after the confirmation it
  // opens the conversation.
  const follow = () => raiseOnPhone(page, 'openAppLink', { path: '/confirm/bg/WEBER', params: {} });
  await follow();
  const screen = page.locator('#confirm-appointment');
  await screen.getByLabel('Phone number').last().fill('888 123 456');
  // Pressed twice on purpose, while the service may receive only one confirmation, as checked
  // below.
  await screen.getByRole('button', { name: 'Confirm appointment' }).dblclick();
  await expect(screen).toBeHidden();
  await follow();
  await expect(page.locator('#doctor-thread .appointment').last()).toContainText('Video consultation');
  expect(await control.received('confirmOrdavioAppointment')).toHaveLength(1);
  const [changed] = await control.records('profile');
  // The spaces typed into the field are gone, and the country code is stored apart from the
  // number.
  expect(changed).toMatchObject({ patientPhone: { code: '359', phoneNumber: '888123456' } });
});

test('"Appointments" shows what stands by now, whoever has changed it', async ({
  page,
  context,
  control,
  openHome,
}) => {
  await openHome(page, { hash: '#tabstrip-messages' });
  await expect(page.locator('#tabstrip-messages .thread-row').first()).toBeVisible();
  await page.evaluate(`$ms.getModuleByName('calendars').openBookingPath('/doctor/5f0000000000000000000001')`);
  const booking = partner(page, 'open-booking');
  await booking.locator('.times button').first().click();
  await booking.getByRole('button', { name: 'Book' }).click();
  await closeMessage(page);
  await page.locator('[data-section=appointments]').click();
  const appointment = partner(page, 'tabstrip-appointments').locator('.list .moment');
  // The text before the move, for comparison with what the list shows afterwards.
  const booked = (await appointment.textContent())!;

  // Stands for a second device of the patient.
  const other = await context.newPage();
  // Opens the partner's page directly, outside the application, so the application has no part in
  // the changes that follow.
  await other.goto(control.openPartner('patient'));
  await other.locator('.list a').click();
  await other.getByRole('button', { name: 'Move' }).click();
  await other.locator('.times button').last().click();
  await other.getByRole('button', { name: 'Yes, move it' }).click();
  await expect(other.getByRole('heading', { name: 'Your appointment' })).toBeVisible();
  // The tab stays open and nobody reloads it, so the new time has to arrive by itself.
  await expect(appointment).not.toHaveText(booked);

  // The cancellation happens while another tab is in front. The list must be right again on the
  // return to it.
  await page.locator('[data-section=messages]').click();
  await other.getByText('Cancel the appointment').click();
  await other.getByRole('button', { name: 'Yes, cancel it' }).click();
  await expect(other.getByText('Cancelled')).toBeVisible();
  await page.locator('[data-section=appointments]').click();
  await expect(appointment).toHaveCount(0);
});
