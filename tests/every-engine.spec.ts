/*
 * Follows one patient from sign-in to sign-out in a single tab, with the same steps for whichever
 * engine runs it, apart from a card that an iPhone shows first. The control prepares a request for
 * payment beforehand and later tells how many messages have arrived. Steps build on each other:
 * the thread opened for the payment also takes the text, the photo and the voice message, and the
 * changed name is looked for again after a reload.
 */
import { readFileSync } from 'node:fs';
import { answerFileChooser } from './support/engines/answer-file-chooser';
import { expect, test } from './support/engines/fixtures';
import { withMicrophone } from './support/microphone';

// Launch options take effect when a browser starts, so they are set for the whole file and not
// inside the test.
test.use({ launchOptions: withMicrophone });

const photo = {
  name: 'arm.jpg',
  mimeType: 'image/jpeg',
  buffer: readFileSync(new URL('../service/demo/files/rash.jpg', import.meta.url)),
};

test('a patient signs in, finds a doctor, writes, pays, changes the profile and signs out', async ({
  tab,
  control,
  patient,
  isIPhone,
}) => {
  const shares = await control.records('share');
  // Without the fallback, a share that has no doctor would give undefined instead of a string, and
  // includes would throw.
  const shareId = shares.find(({ associatedDoctor }) => JSON.stringify(associatedDoctor ?? '').includes('Martin'))!._id;
  await control.doctorWrites({ kind: 'payment', shareId });
  const view = (id: string) => tab.locator(`#${id}`);
  // With a pattern, Playwright ignores exact.
  const button = (name: string | RegExp) => tab.getByRole('button', { name, exact: true });
  const sent = (count: number) =>
    expect.poll(async () => (await control.received('newMessage')).length).toBe(count);
  // Hides the global window within this test. A locator is looked up anew at each use, so it finds
  // a dialog that opens later.
  const window = tab.locator('dialog[open]');

  await tab.goto('m-login/?noredirect=true');
  await tab.getByRole('textbox', { name: 'Continue with email' }).fill(patient.email);
  await button('Sign in with email').click();
  await tab.getByRole('textbox', { name: 'Password' }).fill(patient.password);
  await button('Sign in').click();

  if (isIPhone) await button('Cancel').click();
  await button('Cardiology').click();
  await view('find-doctor').locator('li button').first().click();
  await view('found-verified-doctor').getByRole('heading').first().waitFor();
  // The first step leaves the doctor's page and the second leaves the list, which brings the tab
  // strip back.
  await tab.goBack();
  await tab.goBack();

  await view('sectionTabStrip').locator('[data-section=messages]').click();
  await view('tabstrip-messages').getByText('Dr. Paul Martin').first().click();
  const thread = view('doctor-thread');
  await thread.getByRole('button', { name: 'Accept' }).click();
  // Listening starts before the press, or a quick popup could go unnoticed.
  const popup = tab.waitForEvent('popup');
  await view('pay-consultation').getByRole('button', { name: 'Pay with card' }).click();
  await (await popup).getByRole('button', { name: 'Pay' }).click();
  await thread.locator('.payment').getByText('Paid').waitFor();

  await thread.getByRole('textbox').fill('It itches');
  await thread.getByRole('button', { name: 'Send', exact: true }).click();
  await thread.getByRole('feed').getByText('It itches').waitFor();

  await thread.getByRole('button', { name: 'Upload from device' }).click();
  await answerFileChooser(tab, photo);
  await button('Upload image').click();
  await view('select-image-preview').getByRole('button', { name: 'Use' }).click();
  // Counts from the start of the test: the text and the photo make two.
  await sent(2);

  await button('Voice message').click();
  await button('I got it').click();
  // Gives the recording a second of sound before it is sent.
  await thread.getByText('00:01').waitFor();
  await thread.getByRole('group', { name: 'Voice message' }).getByRole('button', { name: 'Send' }).click();
  // Looks for the voice message in the thread itself instead of counting arrivals. The pattern
  // also matches a name that holds more than these two words.
  await thread
    .locator('.is-mine')
    .getByRole('group', { name: /Voice message/ })
    .waitFor();
  await tab.goBack();

  await view('sectionTabStrip').locator('[data-section=profile]').click();
  await button('Edit').click();
  await tab.getByRole('textbox', { name: 'First name' }).fill('Marta');
  // With a name that isn't saved, this has to open a question. "Stay" must keep the entry, because
  // "Update" saves it right afterwards.
  await tab.goBack();
  await window.getByText('Leave this page?').waitFor();
  await button('Stay').click();
  await button('Update').click();
  await tab.getByRole('heading', { name: /Marta/ }).waitFor();
  // Shows that the new name outlasts the page that it was typed into.
  await tab.reload();
  await tab.getByRole('heading', { name: /Marta/ }).waitFor();

  await view('profile-settings').click();
  await button('Sign out').click();
  await tab.getByRole('heading', { name: 'Welcome back!' }).waitFor();
});
