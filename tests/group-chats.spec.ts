/*
 * Takes the patient through group conversations: joining by invitation, writing, muting, leaving,
 * paying and being removed. An invitation arrives as a cookie, which has to be set before the home
 * page opens. The other tests use the group that the patient is already in, find its record
 * through `control` and let a doctor write into it.
 */
import type { Page } from '@playwright/test';
import type { GroupChat } from '../src/messages/model/group-chat';
import { expect, test } from './support/fixtures';

const thread = (page: Page) => page.locator('#doctor-thread');
const info = (page: Page) => page.locator('#chat-info');
const invitation = (code: string, url: string) => [{ name: 'appRequest-join-group', value: code, url }];

/**
 * Chooses an action from the menu of the group's details and answers the question that follows.
 * The answer is matched exactly, because "Mute" would otherwise also match "Mute the
 * conversation".
 */
async function act(page: Page, action: string, answer: string) {
  await info(page).getByRole('button', { name: 'More actions' }).click();
  await page.getByRole('button', { name: action }).click();
  await page.getByRole('button', { name: answer, exact: true }).click();
}

test('an invitation leads into a group, whose members stay unknown; the patient mutes and leaves it', async ({
  page,
  context,
  baseURL,
  openHome,
}) => {
  await context.addCookies(invitation('diabetes', baseURL!));
  await openHome(page);
  await thread(page).getByRole('textbox').fill('Hello everybody');
  await expect(thread(page).getByRole('heading', { name: 'Living with diabetes' })).toBeVisible();
  await thread(page).getByRole('button', { name: 'Send', exact: true }).click();
  await expect(thread(page).locator('.is-mine').filter({ hasText: 'Hello everybody' })).toContainText('Charlie (You)');

  await thread(page).locator('.group-head').click();
  // The seven others appear without names. The patient's own message, in contrast, carries the
  // name that she has in this group.
  await expect(info(page).getByText('Anonymous patient')).toHaveCount(7);
  await act(page, 'Mute the conversation', 'Mute');
  await expect(info(page).getByText('Muted')).toBeVisible();
  await act(page, 'Leave and delete', 'OK');
  await expect(page.locator('#tabstrip-messages')).toBeVisible();
  // Waits for the other group first. In a list that is still empty, the absence of the group just
  // left would mean nothing.
  await expect(page.locator('#tabstrip-messages').getByText('Our care team')).toBeVisible();
  await expect(page.locator('#tabstrip-messages').getByText('Living with diabetes')).toHaveCount(0);
});

test('an invitation that is no longer valid says so', async ({ page, context, baseURL, openHome }) => {
  await context.addCookies(invitation('old', baseURL!));
  await openHome(page);
  await page.getByRole('alertdialog').waitFor();
  await expect(page.getByText('There is no group with this code.')).toBeVisible();
});

test('whoever is called into a group can press at once: the button keeps its place while the faces come', async ({
  control,
  openHome,
  page,
}) => {
  const { _id: shareId } = (await control.records('share')).find(({ isGroupChat }) => isGroupChat)!;
  await control.doctorWrites({ shareId, kind: 'groupCall', isSilent: true });
  await openHome(page, { hash: '#tabstrip-messages' });
  // A handle keeps the set alive in the page, where `look` goes on filling it with each frame.
  // `evaluate` would return its content at once, before the conversation is even open.
  const heights = await page.evaluateHandle(() => {
    const seen = new Set<number>();
    const look = () => {
      const { offsetHeight } = document.querySelector<HTMLElement>('.join-call') ?? {};
      // Without the button, or while it isn't laid out, there is no height to record.
      if (offsetHeight) seen.add(offsetHeight);
      requestAnimationFrame(look);
    };
    look();
    return seen;
  });
  await page.locator('#tabstrip-messages').getByText('Our care team').click();
  await expect(thread(page).locator('.join-call .group-faces')).toBeVisible();
  // The set holds each height once. A button that grew from 40 to 64 pixels when the faces came
  // would leave two entries.
  expect(await heights.evaluate((seen) => [...seen])).toHaveLength(1);
});

test('whoever asks for money is named before it is paid, and who was removed reads so', async ({
  control,
  isMobile,
  openHome,
  page,
}) => {
  test.skip(isMobile, 'the size of the page makes no difference');
  const { _id: shareId, ...share } = (await control.records('share')).find(({ isGroupChat }) => isGroupChat)!;
  const groupChat = share.groupChat as GroupChat;
  const userId = groupChat.participants![1]!.participantId;
  // The payment is written in the name of the group's second participant. The thread and the
  // payment page must both name her, not the group.
  const fields = { userId, messageSender: { userId, isDoctor: true } };
  await control.doctorWrites({ shareId, kind: 'payment', fields, isSilent: true });
  await openHome(page, { hash: '#tabstrip-messages' });
  await page.locator('#tabstrip-messages').getByText('Our care team').click();
  await expect(thread(page).locator('.payment')).toContainText('Dr. Anna Weber');
  await thread(page).getByRole('button', { name: 'Accept' }).click();
  await expect(page.locator('#pay-consultation').getByRole('heading', { name: 'Dr. Anna Weber' })).toBeVisible();

  await page.goBack();
  // Marks the patient alone as excluded and keeps the other participants as they are, because the
  // whole group is written back.
  const participants = groupChat.participants!.map((one) => ({
    ...one,
    isExcluded: one.participantId === control.patient.id,
  }));
  await control.changeRecord('share', shareId, { groupChat: { ...groupChat, participants } });
  // The record is changed before this message, so the removal already stands when the message is
  // written.
  await control.doctorWrites({ shareId });
  await expect(thread(page).getByText('You have been removed from this group.')).toBeVisible();
});
