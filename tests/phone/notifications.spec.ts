/*
 * Presses the phone's notices for messages, calls and reminders while the application is in front,
 * behind, closed or signed out, and checks where each one leads. In each case the doctor's message
 * is written first, because the notice carries the ids that come back. Notices pressed between
 * `leave` and `comeBack` reach an application that is in the background and has to act on them by
 * the time it returns. In the two tests that sign the patient out, an accepted call has to outlast
 * the sign-in.
 */
import { phones } from '../support/addresses';
import { expect, test } from '../support/fixtures';
import { onPhone, startOnPhone } from '../support/phone-buttons';
import { signIn } from '../support/sign-in-page';

for (const system of ['ios', 'android'] as const)
  test(`a message and a call reach ${system} whether the application is in front, behind or closed`, async ({
    control,
    page,
  }) => {
    const shares = await control.records('share');
    // Writes a message, or a call if `kind` says so, and returns the data of the notice that would
    // announce it. Nothing is shown on the phone until the caller passes that data on.
    const write = async (doctor: string, kind?: 'call') => {
      const { _id: shareId } = shares.find((share) => JSON.stringify(share).includes(doctor))!;
      const [message] = await control.doctorWrites({ shareId, kind, isSilent: true });
      return { type: 'message', shareId, messageId: message!._id };
    };
    const thread = page.locator('#doctor-thread');
    const call = page.locator('#video-call');
    const expectThread = (doctor: string) =>
      expect(thread.getByRole('heading', { level: 1, name: doctor })).toBeVisible();
    const endCall = async () => {
      await expect(call).toBeVisible();
      await call.getByRole('button', { name: 'Leave call' }).click();
      await page.getByRole('alertdialog').getByRole('button').first().click();
      await expect(call).toBeHidden();
    };

    await startOnPhone(page, system, control);
    await expect(page.locator('#tabstrip-search')).toBeVisible();
    // With the application in front the message is pushed and not pressed, and the application has
    // to show it in a popup of its own.
    await control.push(await write('Martin'));
    await expect(page.locator('.popup')).toContainText('Dr. Paul Martin');
    await onPhone(page, 'pressNotice', await write('Martin', 'call'), 'acceptCall');
    await endCall();
    await expectThread('Dr. Paul Martin');

    await onPhone(page, 'leave');
    // The doctors take turns so that no check can pass by chance: the thread that was open before
    // belongs to the first, and this notice has to lead to the second.
    await onPhone(page, 'pressNotice', await write('Weber'));
    await onPhone(page, 'comeBack');
    await expectThread('Dr. Anna Weber');
    await onPhone(page, 'leave');
    await onPhone(page, 'pressNotice', await write('Weber', 'call'), 'acceptCall');
    await onPhone(page, 'comeBack');
    await endCall();

    // Here the notice itself starts the application, which has to open the right thread without
    // any earlier state of the page to build on.
    await onPhone(page, 'startWithNotice', await write('Martin'));
    await expectThread('Dr. Paul Martin');
    await onPhone(page, 'startWithNotice', await write('Weber', 'call'), 'acceptCall');
    await endCall();
  });

test('whoever has to sign in again on Android reads what becomes of an entry, and then has the call that they accepted', async ({
  control,
  page,
}) => {
  await page.goto(phones.android);
  await signIn(page, control.patient);
  await page.locator('#sectionTabStrip [data-section=profile]').click();
  await page.getByRole('button', { name: 'Edit' }).first().click();
  await page.getByLabel('First name').fill('Marthe');
  // Stays on the page when the web view asks whether to leave it, because the patient has typed something.
  page.on('dialog', (dialog) => dialog.dismiss());
  await onPhone(page, 'leave');
  // The call is written before the patient is signed out, and its notice is pressed only after the
  // return, when the session has already ended.
  const [call] = await control.doctorWrites({ kind: 'call', isSilent: true });
  await control.signOut();
  const payload = { type: 'message', shareId: call!.shareId, messageId: call!._id };
  await onPhone(page, 'comeBack');
  await expect(page.getByText('What was left unfinished here may be lost')).toBeVisible();
  // Pressed while the warning about the unfinished entry is still on the screen. The application
  // has to remember the accepted call through the sign-in, since the call is expected only at the
  // end.
  await onPhone(page, 'pressNotice', payload, 'acceptCall');
  await page.getByRole('button', { name: 'Sign in' }).click();
  await page.getByRole('textbox', { name: 'Password' }).fill(control.patient.password);
  await page.keyboard.press('Enter');
  await expect(page.locator('#video-call')).toBeVisible();
});

test('a call that is accepted while an iPhone shows the sign-in page is joined after the sign-in', async ({
  control,
  page,
}) => {
  await page.goto(phones.ios);
  await signIn(page, control.patient);
  // Waits for the one request that registers the device. Leaving and signing out earlier could cut
  // it off.
  await expect.poll(() => control.received('/device')).toHaveLength(1);
  await onPhone(page, 'leave');
  await control.signOut();
  await onPhone(page, 'comeBack');
  const password = page.getByRole('textbox', { name: 'Password' });
  // The sign-in page has to be there before the call is accepted, as that is the case under test.
  await expect(password).toBeVisible();
  const [call] = await control.doctorWrites({ kind: 'call', isSilent: true });
  await onPhone(page, 'pressNotice', { type: 'message', shareId: call!.shareId, messageId: call!._id }, 'acceptCall');
  await password.fill(control.patient.password);
  await page.keyboard.press('Enter');
  await expect(page.locator('#video-call')).toBeVisible();
});

for (const system of ['ios', 'android'] as const)
  test(`a dose that is due opens the reminders on ${system} each time`, async ({ control, page }) => {
    const reminders = page.getByRole('heading', { name: 'Reminders' });
    // Checks the heading after each press, so every use of this helper is a test in itself.
    const press = async () => {
      await onPhone(page, 'pressNotice', { type: 'treatmentReminder' });
      await expect(reminders).toBeVisible();
    };
    await startOnPhone(page, system, control);
    // Begins on the profile, so that "Back" has a known place to return to.
    await page.locator('#sectionTabStrip [data-section=profile]').click();
    await expect(page.locator('#tabstrip-profile')).toBeVisible();
    await press();
    // The focus must move to the view, which covers the tab that had it.
    await expect(page.locator('#main-reminders-default')).toBeFocused();
    // The reminders are already open now. A second notice has to leave them open, and must not add
    // another step: a single "Back" below leads to the profile.
    await press();
    await expect(reminders).toBeVisible();
    await page.locator('#main-reminders-default').getByRole('link', { name: 'Back' }).click();
    await expect(page.locator('#tabstrip-profile')).toBeVisible();
    // Once more after the view has been left, because a notice with the same data as before has to
    // work again.
    await press();
  });
