import { expectMedia, hasDeviceOn, openDoctor, watchCalls, withCalls } from './support/calls';
import { expect, test } from './support/fixtures';

test.use({ launchOptions: withCalls });

test('a call from the conversation: picture and sound both ways, aside and back, the doctor reloads and ends it', async ({
  browser,
  control,
  openHome,
  page,
}) => {
  await watchCalls(page);
  await openHome(page, { hash: '#tabstrip-messages' });
  const [message] = await control.doctorWrites({ kind: 'call' });
  await page.locator('#tabstrip-messages ion-item').first().click();
  await page.getByRole('button', { name: 'Start video call' }).last().click();
  await expect(page.getByText('Waiting for the video call to start...')).toBeVisible();
  const doctor = await openDoctor(browser, message!);
  await expectMedia(page);
  await expectMedia(doctor);
  await expect(page.getByRole('timer')).toHaveText(/00:\d\d/);

  await page.getByRole('button', { name: 'Chat', exact: true }).click();
  await page.getByRole('button', { name: 'Return to the call' }).first().click();

  await doctor.reload();
  await expectMedia(doctor);
  await expectMedia(page);

  await doctor.getByRole('button', { name: 'End the call' }).click();
  await expect(page.getByText('You were in a video call')).toBeVisible();
  expect(await hasDeviceOn(page)).toBe(false);
});
