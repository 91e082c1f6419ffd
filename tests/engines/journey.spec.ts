/*
 * Takes one patient through a whole visit in a single tab, while the control writes the doctor's
 * side and reports which messages arrived. The order matters: the request for payment exists
 * before the sign-in, and the text, the photo and the voice message add to one running count.
 * Along the way it measures what a search for text can't show, such as the size of letters, the
 * line between conversations and the height of a message window. The engine and the device decide
 * about a few branches, such as the voice message, which Firefox can't record here.
 */
import { readFileSync } from 'node:fs';
import { answerFileChooser } from '../support/engines/answer-file-chooser';
import { expect, test } from '../support/engines/fixtures';

/** Slow, because a busy machine needs a minute for this journey. */
test.slow();

const photo = {
  name: 'arm.jpg',
  mimeType: 'image/jpeg',
  buffer: readFileSync(new URL('../../service/demo/files/rash.jpg', import.meta.url)),
};

test('a patient signs in, finds a doctor, pays, writes, changes the profile and signs out', async ({
  control,
  engine,
  isIPhone,
  patient,
  tab,
}) => {
  const button = (name: string) => tab.getByRole('button', { name, exact: true });
  const openSection = (name: string) => tab.locator(`#sectionTabStrip [data-section=${name}]`).click();
  // The count covers the whole test and not the latest step, so a message added earlier in the
  // journey shifts the numbers that follow. It is polled because a message arrives some time after
  // the press.
  const sent = (count: number) =>
    expect.poll(async () => (await control.received('newMessage')).length, { message: 'sent messages' }).toBe(count);
  const shares = await control.records('share');
  // Searches the whole record as text, so the name is found in whichever field it stands.
  const { _id: shareId } = shares.find((share) => JSON.stringify(share).includes('Martin'))!;
  await control.doctorWrites({ kind: 'payment', shareId });
  // Turns off the doctors' replies, because a notification would cover the button that is pressed next.
  await control.change({ answerTime: 0 });

  await tab.goto('m-login/?noredirect=true');
  await tab.getByRole('textbox', { name: 'Continue with email' }).fill(patient.email);
  await button('Sign in with email').click();
  await tab.getByRole('textbox', { name: 'Password' }).fill(patient.password);
  await button('Sign in').click();
  await button('Cardiology').waitFor();
  // Has to be in place before the next press, which may already ask for permission. The
  // replacement notes whether the browser still counted a press as active at that moment, and its
  // "denied" keeps a real prompt from opening. A dataset holds strings, hence the later comparison
  // with 'true'.
  await tab.evaluate(() => {
    Notification.requestPermission = async () => {
      document.body.dataset.asked = String(navigator.userActivation.isActive);
      return 'denied';
    };
  });
  // On an iPhone, the application offers a card for the Wallet instead of notifications.
  if (isIPhone) await button('Cancel').click();

  await button('Cardiology').click();
  const doctor = tab.locator('#find-doctor li button').first();
  // The fields are measured after this wait, because Math.min of an empty list is Infinity and
  // would pass the check below.
  await doctor.waitFor();
  const letters = await tab.evaluate(() =>
    [...document.querySelectorAll('#find-doctor :is(input, select)')].map((field) =>
      Number.parseFloat(getComputedStyle(field).fontSize),
    ),
  );
  // Safari on an iPhone zooms into a focused field whose letters are smaller than 16 pixels. The
  // smallest field decides: sizes of 17, 16 and 15 give 15, which fails.
  if (isIPhone) expect(Math.min(...letters), 'letters at which it doesn’t zoom in').toBeGreaterThanOrEqual(16);
  await doctor.click();
  await tab.locator('#found-verified-doctor').getByRole('heading').first().waitFor();
  // Left out in Chromium, which has no notifications without a window.
  if (engine && !isIPhone)
    expect(await tab.evaluate(() => document.body.dataset.asked), 'asked for during a press').toBe('true');
  await tab.goBack();
  await tab.goBack();

  await openSection('messages');
  const row = tab.locator('#tabstrip-messages').getByText('Dr. Paul Martin').first();
  await row.waitFor();
  // What an item is taller than its first child is the line below it: 73 − 72 = 1. The last item
  // is left out because no conversation follows it.
  const lines = await tab.evaluate(() =>
    [...document.querySelectorAll('#tabstrip-messages li:not(:last-child)')].map(
      (item) => item.getBoundingClientRect().height - item.firstElementChild!.getBoundingClientRect().height,
    ),
  );
  expect(Math.min(...lines), 'a line between conversations').toBeGreaterThanOrEqual(1);
  await row.click();

  const thread = tab.locator('#doctor-thread');
  await thread.getByRole('button', { name: 'Accept' }).click();
  // The wait begins before the press, since a popup that opened sooner would be missed.
  const opened = tab.waitForEvent('popup');
  await tab.locator('#pay-consultation').getByRole('button', { name: 'Pay with card' }).click();
  const provider = await opened;
  await provider.getByRole('button', { name: 'Pay' }).click();
  await thread.locator('.payment').getByText('Paid').waitFor();

  await thread.getByRole('textbox').fill('It itches');
  await thread.getByRole('button', { name: 'Send', exact: true }).click();
  await thread.getByRole('feed').getByText('It itches').waitFor();
  await thread.getByRole('button', { name: 'Upload from device' }).click();
  await answerFileChooser(tab, photo);
  await button('Upload image').click();
  await tab.locator('#select-image-preview').getByRole('button', { name: 'Send' }).click();
  // The text was the first message and the photo is the second.
  await sent(2);

  await button('Voice message').click();
  await button('I got it').click();
  if (engine === 'firefox') {
    // Firefox records nothing without a loudspeaker, and it has none here.
    await tab.getByText('Connect a loudspeaker or headphones').waitFor();
    await button('OK').click();
  } else {
    // Sends after a second has been recorded, so that the message isn't empty.
    await thread.getByText('00:01').waitFor();
    await thread.getByRole('group', { name: 'Voice message' }).getByRole('button', { name: 'Send' }).click();
    await sent(3);
  }
  await tab.goBack();

  await openSection('profile');
  await button('Edit').click();
  await tab.getByRole('textbox', { name: 'First name' }).fill('Marta');
  // The changed name isn't saved yet, so going back has to raise a question instead of leaving the
  // form.
  await tab.goBack();
  await button('Stay').waitFor();
  // Content that doesn't fit makes scrollHeight larger than clientHeight: 260 − 240 would leave 20
  // pixels out of sight.
  const hidden = await tab.evaluate(() => {
    const { clientHeight, scrollHeight } = document.querySelector('dialog[open] .modal-view-body')!;
    return scrollHeight - clientHeight;
  });
  expect(hidden, 'a message window shows all of its text').toBe(0);
  await button('Stay').click();
  await button('Update').click();
  await tab.getByRole('heading', { name: /Marta/ }).waitFor();
  // A name that was held only in the page's memory would be gone after this.
  await tab.reload();
  await tab.getByRole('heading', { name: /Marta/ }).waitFor();

  await tab.locator('#profile-settings').click();
  await button('Sign out').click();
  await tab.getByRole('heading', { name: 'Welcome back!' }).waitFor();
});
