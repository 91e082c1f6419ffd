/*
 * Checks that accepting a call from the phone's notice leaves intact what the patient was doing at
 * that moment. A table holds the activities; each entry begins one and hands back a function that
 * checks it later. A shared routine prepares the conversation, starts the application on a phone,
 * runs the entry, lets a doctor call and accepts through the notice. The tests then leave the call
 * or ask for its chat, and run the check that they were given. The waiting room goes both ways: it
 * outlasts a call from another doctor, but is gone after one from the doctor it was meant for.
 */
import type { Locator, Page } from '@playwright/test';
import type { Control } from '../support/control';
import { expect, test } from '../support/fixtures';
import { onPhone, startOnPhone } from '../support/phone-buttons';
import { press, view } from '../support/steps';

/** Begins something. Resolves with a function that expects it to be unchanged after the call. */
type Begin = (page: Page, control: Control) => Promise<() => Promise<void>>;

const openSection = (page: Page, name: string) => page.locator(`#sectionTabStrip [data-section=${name}]`).click();

/**
 * Starts from the tab strip, so that strip has to be within reach when this is called. The result
 * is a locator for the thread's view, on which the callers search further instead of on the whole
 * page.
 */
async function openThread(page: Page) {
  await openSection(page, 'messages');
  await press(page, 'tabstrip-messages', /Paul Martin/);
  return view(page, 'doctor-thread');
}

/**
 * Searches each record as text, so the doctor's name counts wherever it is stored. The `!` only
 * satisfies the type checker: without a match, the callers fail as soon as they take `_id` from
 * the result.
 */
const findShare = async (control: Control) =>
  (await control.records('share')).find((share) => /Paul Martin/.test(JSON.stringify(share)))!;

async function waitForCall(page: Page, control: Control) {
  // Turns off the doctor's own reactions, so that they call only when the test says so.
  await control.change({ answerTime: 0 });
  const { _id: shareId } = await findShare(control);
  // Counted from the present, so the appointment lies ahead whenever the test runs: 5 * 60,000 ms
  // = 300,000 ms, or five minutes. The record is changed before the thread is opened, and the
  // "Join" button is looked for after that.
  const aptDate = new Date(Date.now() + 5 * 60_000).toISOString();
  await control.changeRecord('share', shareId, { ordavioAppointments: [{ aptId: '1', od_id: '1', aptDate }] });
  await (await openThread(page)).getByRole('button', { name: 'Join', exact: true }).click();
  const room = view(page, 'waiting-room');
  await expect(room).toBeVisible();
  // The check is handed back without being run. A locator looks up its element anew at each use,
  // so this one describes the page after the call, not the room found above.
  return () => expect(room).toBeVisible();
}

async function recordVoice(page: Page) {
  await (await openThread(page)).getByRole('button', { name: 'Voice message', exact: true }).click();
  await page.getByRole('button', { name: 'I got it' }).click();
  const bar = page.getByRole('group', { name: 'Voice message', exact: true });
  // A timer that has left 00:00 shows that the recording is under way. Without this wait the call
  // could come before there is anything to keep.
  await expect(bar.getByRole('timer')).not.toHaveText('00:00');
  return () => expect(bar.getByRole('status')).toHaveText('Not sent yet');
}

async function write(field: Locator) {
  await field.fill('Marthe');
  // Comparing the value catches a field that was rebuilt empty as well as one that has
  // disappeared.
  return () => expect(field).toHaveValue('Marthe');
}

/**
 * The keys serve twice: as part of the test titles and, for the paper and the questionnaire, as
 * the names by which the test of "Chat" picks its entries. Renaming one of those two here means
 * renaming it there.
 */
const begun: Record<string, Begin> = {
  async 'a form'(page) {
    await openSection(page, 'profile');
    await press(page, 'tabstrip-profile', 'Edit');
    return write(page.getByLabel('First name'));
  },
  async 'a paper'(page) {
    // The thread may offer several such buttons, and a click on a locator with more than one match
    // fails. The document itself is written by `acceptOver` before the entry runs.
    await (await openThread(page)).getByRole('button', { name: 'Sign document' }).last().click();
    // The paper is shown in a frame of its own, which locators of the page don't search, so the
    // field has to be reached through the frame.
    return write(page.frameLocator('#view-pdf iframe').getByRole('textbox', { name: 'Full name' }));
  },
  async 'a message to another doctor'(page) {
    return write((await openThread(page)).getByRole('textbox'));
  },
  'a voice message': recordVoice,
  async 'a voice message that is on its way and gets lost'(page, control) {
    const expectEntry = await recordVoice(page);
    // Has to be in place before "Send" is pressed, because that click causes the request that is
    // to be lost.
    await control.disturb('saveAudio', { delay: 3000, drop: true });
    const problem = page.getByRole('alertdialog').filter({ hasText: 'You are currently offline' });
    // The alert may appear at any moment, during the call or after it. Playwright runs this
    // handler whenever the alert stands in the way of an action or a retrying assertion, so no
    // later step has to expect it.
    await page.addLocatorHandler(problem, () => problem.getByRole('button').click());
    await page.getByRole('button', { name: 'Send', exact: true }).click();
    // The check is that of a recording which was never sent: after the loss, the bar has to read
    // "Not sent yet" again.
    return expectEntry;
  },
  'the room in which the patient waits for another doctor': waitForCall,
  async 'a questionnaire'(page) {
    await (await openThread(page)).getByRole('button', { name: 'Start now' }).last().click();
    const form = view(page, 'fill-typeform');
    await form.getByRole('button', { name: 'Yes' }).click();
    await form.getByRole('button', { name: 'Next' }).click();
    await form.getByLabel('The rooms').check();
    // This box comes after the first question has been answered and "Next" pressed, so the check
    // covers the place in the questionnaire as well as the answer.
    return () => expect(form.getByLabel('The rooms')).toBeChecked();
  },
  /** This form can be left without a question. */
  async 'a new case'(page) {
    await openSection(page, 'messages');
    await view(page, 'send-case-banner').click();
    await press(page, 'send-case-help', 'Continue');
    await press(page, 'select-patient', /Sofie/);
    await view(page, 'select-specialty').getByText('Dermatology').click();
    await press(page, 'select-specialty', 'Start consultation');
    await press(page, 'additional-question-askgender', 'Female');
    return write(view(page, 'additional-question-askbirthyear').getByRole('textbox'));
  },
};

/** Begins something in a conversation with one doctor, and accepts the call of another, or with `isSame` that of the
 *  same doctor. */
async function acceptOver(begin: Begin, page: Page, control: Control, isSame = false) {
  // The paper and the questionnaire are written to this doctor's conversation before the
  // application starts, so that the entries which need their buttons find them in the thread.
  const { _id: shareId } = await findShare(control);
  for (const kind of ['documentToSign', 'pagedQuestionnaire'] as const)
    await control.doctorWrites({ shareId, kind, isSilent: true });
  await startOnPhone(page, 'ios', control);
  // Has to be finished before the call is written, since the point is that the call arrives in the
  // middle of it.
  const expectEntry = await begin(page, control);
  // Spreading `false` adds no key, so without `isSame` the request names no conversation. That is
  // why the notice below takes `shareId` from the message that comes back and not from the one
  // looked up above.
  const [message] = await control.doctorWrites({ kind: 'call', isSilent: true, ...(isSame && { shareId }) });
  const notice = { type: 'message', shareId: message!.shareId, messageId: message!._id };
  await onPhone(page, 'pressNotice', notice, 'acceptCall');
  return { call: view(page, 'video-call'), expectEntry };
}

async function leave(call: Locator) {
  await call.getByRole('button', { name: 'Leave call' }).click();
  await call.page().getByRole('alertdialog').getByRole('button', { name: 'OK' }).click();
  // Waits until the call is gone, so that the checks which follow judge the page after the call
  // and not during it.
  await expect(call).toBeHidden();
}

for (const [what, begin] of Object.entries(begun))
  test(`a call that is accepted in the phone's notice is joined over ${what}, which is there after it`, async ({
    control,
    page,
  }) => {
    const { call, expectEntry } = await acceptOver(begin, page, control);
    await leave(call);
    await expectEntry();
  });

test('the room in which the patient has waited for a call is left with it', async ({ control, page }) => {
  // The check of the waiting room is left out on purpose: it expects the room to be visible, and
  // here the opposite has to hold.
  const { call } = await acceptOver(waitForCall, page, control, true);
  await leave(call);
  await expect(view(page, 'doctor-thread')).toBeVisible();
  await expect(view(page, 'waiting-room')).toBeHidden();
});

for (const what of ['a paper', 'a questionnaire'])
  test(`"Chat" in a call over ${what} asks first, and nothing changes for whoever stays`, async ({ control, page }) => {
    const { call, expectEntry } = await acceptOver(begun[what]!, page, control);
    const chat = call.getByRole('button', { name: 'Chat' });
    const answer = (name: string) => page.getByRole('alertdialog').getByRole('button', { name }).click();
    // One locator serves for both doctors. It is read again at each assertion, so the change of
    // its text shows whose thread is open.
    const doctor = view(page, 'doctor-thread').locator('h1');
    await chat.click();
    await answer('Stay');
    await expectEntry();
    await expect(doctor).toHaveText('Dr. Paul Martin');
    // After "Stay" the patient is back at the paper or questionnaire while the call goes on, so
    // the call has to be brought up again before its "Chat" button can be pressed a second time.
    await page.getByRole('button', { name: 'Return to the call' }).click();
    await chat.click();
    await answer('Leave');
    await expect(doctor).toHaveText('Dr. Anna Weber');
    // The text assertion also passes for a hidden element, so visibility needs a check of its own.
    await expect(doctor).toBeVisible();
  });
