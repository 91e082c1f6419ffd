/*
 * Checks that one doctor can be asked for several members of a family, with a request for each.
 * The test finds the doctor by code, gives up a request for the child, then sends one for the
 * adult and one for the child. The result is read from the records of the service, so anything
 * left over from the cancelled try would show there.
 */
import type { AssociatedDoctor, Share } from '../src/doctors';
import type { Control } from './support/control';
import { expect, test } from './support/fixtures';

test.skip(({ isMobile }) => isMobile, 'the size of the page makes no difference');

const PAPAS = '5f0000000000000000000006';

type Request = Pick<Share, 'childId' | 'firstName'> & Pick<AssociatedDoctor, 'message' | 'status'>;

async function requestsTo(control: Control, doctorId: string): Promise<(Request & { _id: string })[]> {
  const shares = (await control.records('share')) as unknown as (Share & { _id: string })[];
  // A share without a doctor yields `undefined` here, which matches no id, so it is left out.
  return shares
    .filter(({ associatedDoctor }) => associatedDoctor?.doctorId === doctorId)
    .map(({ _id, childId, firstName, associatedDoctor }) => {
      return { _id, childId, firstName, message: associatedDoctor?.message, status: associatedDoctor?.status };
    });
}

test('a doctor found by code is asked for each of the family, also after a try that was given up', async ({
  page,
  openHome,
  control,
}) => {
  // The doctor already has a request at the start. It is removed, so that the final list holds
  // only what this test sends.
  const [known] = await requestsTo(control, PAPAS);
  await control.removeRecord('share', known!._id);
  await openHome(page, { hash: '#tabstrip-profile' });
  await page.locator('#profile-my-doctors').click();
  await page.getByRole('button', { name: 'Add specialist' }).click();

  const code = page.getByLabel('Enter the code');
  await code.fill('nobody');
  await code.press('Enter');
  await expect(page.getByText("Couldn't find a specialist with that code.")).toBeVisible();
  // Blanks around the code must not matter, as they easily slip in when a code is copied.
  await code.fill(' papas ');
  await code.press('Enter');

  const doctor = page.locator('#found-verified-doctor');
  const people = page.locator('#select-patient');
  const request = page.locator('#add-doctor-request');
  const message = request.getByLabel('Introduce yourself');
  const ask = () => doctor.getByRole('button', { name: 'Request to add' }).click();
  const send = async (text: string) => {
    await message.fill(text);
    await request.getByRole('button', { name: 'Send' }).click();
    await expect(page.getByRole('alertdialog')).toContainText('Request sent');
    await page.getByRole('button', { name: 'OK', exact: true }).click();
    // After sending, the page is back at the doctor, which is where the next `ask` begins.
    await expect(doctor).toBeVisible();
  };

  // Begins a request for the child, and cancels it.
  await ask();
  await people.getByRole('button', { name: 'Sofie' }).click();
  await expect(request.getByLabel('Your name')).toHaveValue(/^Sofie/);
  await message.fill('For my daughter');
  await request.getByRole('button', { name: 'Cancel' }).click();
  await page.getByRole('button', { name: 'Leave' }).click();
  // Leaving the request leads back to the choice of the person, so `ask` is not needed again.
  await people.getByRole('button', { name: 'Martha' }).click();
  await send('For me');

  await ask();
  await people.getByRole('button', { name: 'Sofie' }).click();
  await send('For my daughter after all');

  // The list must hold exactly these two in this order, so the cancelled try has left no request.
  // `childId` is missing for the adult, who owns the account, and set for the child.
  await expect
    .poll(() => requestsTo(control, PAPAS))
    .toEqual([
      expect.objectContaining({ childId: undefined, firstName: 'Martha', message: 'For me', status: 1 }),
      expect.objectContaining({
        childId: expect.any(String),
        firstName: 'Sofie',
        message: 'For my daughter after all',
      }),
    ]);
});
