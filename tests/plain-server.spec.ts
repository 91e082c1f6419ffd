/*
 * Runs the application behind a simple file server and takes a patient from the sign-in to a
 * completed payment. Along the way it collects every address that was answered with 404, and the
 * list has to be empty at the end.
 */
import { expect, test } from './support/fixtures';
import { startPlainServer } from './support/plain-server';
import { signIn } from './support/sign-in-page';

test('behind a plain file server a patient signs in, pays after a refusal, and comes back', async ({
  page,
  baseURL,
  control,
  isMobile,
}) => {
  test.skip(isMobile, 'the size of the page makes no difference');
  const missing: string[] = [];
  // Registered before the first page is opened, so that no response escapes it.
  page.on('response', (reply) => reply.status() === 404 && missing.push(reply.url()));
  const shares = await control.records('share');
  const share = shares.find(({ associatedDoctor }) => JSON.stringify(associatedDoctor ?? '').includes('Martin'))!;
  await control.change({ answerTime: 0 });
  // Written before the sign-in, so the request for payment is already in the thread when it is
  // opened.
  await control.doctorWrites({ kind: 'payment', shareId: share._id });

  const site = await startPlainServer(new URL(baseURL!));
  await page.goto(`${site.url}m-login/?desktop=1`);
  await signIn(page, control.patient);
  await page.waitForURL(`${site.url}m/**`);
  await page.getByRole('button', { name: 'Messages' }).click();
  await page.getByText('Dr. Paul Martin').first().click();
  const thread = page.locator('#doctor-thread');
  // The first round ends in a refusal and an alert, the second in a payment. Both begin with
  // "Accept", so a refused card has to leave the request open for another attempt.
  for (const button of ['Refuse the card', 'Pay']) {
    await thread.getByRole('button', { name: 'Accept' }).click();
    const pay = page.locator('#pay-consultation').getByRole('button', { name: 'Pay with card' });
    const [provider] = await Promise.all([page.waitForEvent('popup'), pay.click()]);
    const answer = provider.getByRole('button', { name: button, exact: true });
    // The provider's window closes by itself once it is answered. The wait for that starts
    // together with the click, or the event could be missed.
    await Promise.all([provider.waitForEvent('close'), answer.click()]);
    if (button !== 'Pay') await page.getByRole('alertdialog').getByRole('button', { name: 'OK' }).click();
  }
  await expect(thread.locator('.payment')).toContainText('Paid');
  // Comparing with an empty list, not a count, makes a failure show which addresses were missing.
  expect(missing).toEqual([]);
  site.stop();
});
