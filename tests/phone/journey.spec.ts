/*
 * Takes one patient through a whole visit on each phone system: signing in, paying in a separate
 * window, sending a voice message and signing out. A second patient then signs in on the same tab,
 * and nothing of the first may remain. `control` belongs to the first patient throughout, which is
 * what allows the last check to ask about that patient after the switch.
 */
import { phones } from '../support/addresses';
import { Control } from '../support/control';
import { expect, test } from '../support/engines/fixtures';
import { onPhone } from '../support/phone-buttons';

for (const [system, phone] of [
  ['ios', 'an iPhone'],
  ['android', 'an Android phone'],
] as const)
  test(`a patient signs in on ${phone}, pays, speaks and leaves it to somebody else`, async ({
    baseURL,
    control,
    engine,
    patient,
    tab,
  }) => {
    test.skip(Boolean(engine) && system === 'android', 'It has another engine.');
    const button = (name: string) => tab.getByRole('button', { name, exact: true });
    const thread = tab.locator('#doctor-thread');
    // Used for both patients, so each needs a conversation with this doctor. It ends only when the
    // thread's text field is there, and the steps after it rely on an open thread.
    const signIn = async ({ email, password }: typeof patient) => {
      await tab.getByRole('textbox', { name: 'Continue with email' }).fill(email);
      await button('Sign in with email').click();
      await tab.getByRole('textbox', { name: 'Password' }).fill(password);
      await button('Sign in').click();
      await tab.locator('#sectionTabStrip [data-section=messages]').click();
      await tab.locator('#tabstrip-messages').getByText('Dr. Paul Martin').first().click();
      await thread.getByRole('textbox').waitFor();
    };
    const shares = await control.records('share');
    const { _id: shareId } = shares.find((share) => JSON.stringify(share).includes('Martin'))!;
    // Keeps the doctor from reacting unasked, so that only what the test writes appears in the
    // thread.
    await control.change({ answerTime: 0 });

    await tab.goto(phones[system]);
    await signIn(patient);
    // Only Chromium pays here, because WebKit blocks the phone's browser as a pop-up that nobody has asked for.
    if (!engine) {
      // Written while the thread is already open, so the request for payment has to arrive there
      // without a reload.
      await control.doctorWrites({ kind: 'payment', shareId });

      await thread.getByRole('button', { name: 'Accept' }).click();
      const opened = tab.waitForEvent('popup');
      await tab.locator('#pay-consultation').getByRole('button', { name: 'Pay with card' }).click();
      const provider = await opened;
      // While the payment window is in front, the application counts as left. It has to learn of
      // the payment when the patient comes back.
      await onPhone(tab, 'leave');
      await provider.getByRole('button', { name: 'Pay' }).click();
      await provider.getByText('Payment successful').waitFor();
      await onPhone(tab, 'comeBack');
      await thread.locator('.payment').getByText('Paid').waitFor();
    }

    await button('Voice message').click();
    await button('I got it').click();
    // Lets the recording reach one second before it is sent.
    await thread.getByText('00:01').waitFor();
    await thread.getByRole('group', { name: 'Voice message' }).getByRole('button', { name: 'Send' }).click();
    // Waits until the message has arrived, so that signing out can't overtake it.
    await expect.poll(async () => (await control.received('newMessage')).length).toBe(1);

    await thread.getByText('Messages', { exact: true }).click();
    await tab.locator('#sectionTabStrip [data-section=profile]').click();
    await tab.locator('#profile-settings').click();
    await button('Sign out').click();
    await button('Switch account').click();
    // Starts a second control on the same server, with a patient of its own.
    const other = await Control.start(new URL(baseURL!).origin);
    await signIn(other.patient);
    // This state is also reached when there is no such element, so it holds whether the thread
    // hides the first patient's payment or never had one.
    await thread.locator('.payment').waitFor({ state: 'hidden' });
    // The phone must no longer receive events for the first patient.
    expect(await control.listeners()).toBe(0);
  });
