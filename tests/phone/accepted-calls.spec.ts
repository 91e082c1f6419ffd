import type { Locator, Page } from '@playwright/test';
import type { Control } from '../support/control';
import { expect, test } from '../support/fixtures';
import { onPhone, startOnPhone } from '../support/phone-buttons';
import { press, view } from '../support/steps';

/** Begins something, and answers how it must look after the call. */
type Begin = (page: Page) => Promise<() => Promise<void>>;

const openSection = (page: Page, name: string) => page.locator(`#sectionTabStrip [data-section=${name}]`).click();

async function openThread(page: Page) {
  await openSection(page, 'messages');
  await press(page, 'tabstrip-messages', /Paul Martin/);
  return view(page, 'doctor-thread');
}

async function write(field: Locator) {
  await field.fill('Marthe');
  return () => expect(field).toHaveValue('Marthe');
}

const begun: Record<string, Begin> = {
  async 'a form'(page) {
    await openSection(page, 'profile');
    await press(page, 'tabstrip-profile', 'Edit');
    return write(page.getByLabel('First name'));
  },
  async 'a paper'(page) {
    await (await openThread(page)).getByRole('button', { name: 'Sign document' }).last().click();
    return write(page.frameLocator('#view-pdf iframe').getByRole('textbox', { name: 'Full name' }));
  },
  async 'a message to another doctor'(page) {
    return write((await openThread(page)).getByRole('textbox'));
  },
  async 'a voice message'(page) {
    await (await openThread(page)).getByRole('button', { name: 'Voice message', exact: true }).click();
    await page.getByRole('button', { name: 'I got it' }).click();
    const bar = page.getByRole('group', { name: 'Voice message', exact: true });
    await expect(bar.getByRole('timer')).not.toHaveText('00:00');
    return () => expect(bar.getByRole('status')).toHaveText('Not sent yet');
  },
  async 'a questionnaire'(page) {
    await (await openThread(page)).getByRole('button', { name: 'Start now' }).last().click();
    const form = view(page, 'fill-typeform');
    await form.getByRole('button', { name: 'Yes' }).click();
    await form.getByRole('button', { name: 'Next' }).click();
    await form.getByLabel('The rooms').check();
    return () => expect(form.getByLabel('The rooms')).toBeChecked();
  },
  /** Nobody is asked before they leave it. */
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

/** Begins it in a conversation with one doctor, and accepts the call of another. */
async function acceptOver(begin: Begin, page: Page, control: Control) {
  const { _id: shareId } = (await control.records('share')).find((share) => /Paul Martin/.test(JSON.stringify(share)))!;
  for (const kind of ['documentToSign', 'pagedQuestionnaire'] as const)
    await control.doctorWrites({ shareId, kind, isSilent: true });
  await startOnPhone(page, 'ios', control);
  const expectEntry = await begin(page);
  const [message] = await control.doctorWrites({ kind: 'call', isSilent: true });
  const notice = { type: 'message', shareId: message!.shareId, messageId: message!._id };
  await onPhone(page, 'pressNotice', notice, 'acceptCall');
  return { call: view(page, 'video-call'), expectEntry };
}

for (const [what, begin] of Object.entries(begun))
  test(`a call that is accepted in the phone's notice is joined over ${what}, which is there after it`, async ({
    control,
    page,
  }) => {
    const { call, expectEntry } = await acceptOver(begin, page, control);
    await call.getByRole('button', { name: 'Leave call' }).click();
    await page.getByRole('alertdialog').getByRole('button', { name: 'OK' }).click();
    await expect(call).toBeHidden();
    await expectEntry();
  });

for (const what of ['a paper', 'a questionnaire'])
  test(`"Chat" in a call over ${what} asks first, and nothing changes for whoever stays`, async ({ control, page }) => {
    const { call, expectEntry } = await acceptOver(begun[what]!, page, control);
    const chat = call.getByRole('button', { name: 'Chat' });
    const answer = (name: string) => page.getByRole('alertdialog').getByRole('button', { name }).click();
    const doctor = view(page, 'doctor-thread').locator('h1');
    await chat.click();
    await answer('Stay');
    await expectEntry();
    await expect(doctor).toHaveText('Dr. Paul Martin');
    await page.getByRole('button', { name: 'Return to the call' }).click();
    await chat.click();
    await answer('Leave');
    await expect(doctor).toHaveText('Dr. Anna Weber');
    await expect(doctor).toBeVisible();
  });
