/*
 * Checks how `completeGroupThread` changes a conversation record, depending on the kind of group
 * and on the user's place in it. `threadOf` builds a record that looks like a conversation with
 * one doctor, completes it and returns the four values that matter. Values left as they were show
 * that the group is treated like a conversation with its doctor.
 */
import { expect, test, vi } from 'vitest';
import { fakeServices } from '../../shell/fake-services';
import type { GroupChat, Participant } from '../model/group-chat';
import type { ThreadRecord } from '../model/thread-record';
import { completeGroupThread } from './group-thread';

const trackError = vi.fn();
const services = fakeServices({ user: { id: 'me' }, reports: { trackError } });

/**
 * `groupChat` is spread last, so a row can replace the whole list of participants, for example
 * with null.
 */
function threadOf(groupChat: Partial<GroupChat>, me: Partial<Participant> = {}) {
  const participants = [{ participantId: 'me', participantData: { name: 'Maria Jensen' }, ...me }];
  const originalShare = {
    isGroupChat: true,
    groupChat: { groupChatId: 'g', groupChatName: 'Care team', participants, ...groupChat },
  };
  const thread = {
    originalShare,
    isPrivateChat: true,
    allowNewMessage: true,
    otherName: 'Dr. Rossi',
    otherParticipant: {},
  };
  completeGroupThread(thread as unknown as ThreadRecord, services);
  // `isRemoved` isn't set when the function returns early for a group shown under its doctor's
  // name, so it defaults to false here.
  const { isRemoved = false } = thread as { isRemoved?: boolean };
  return [thread.otherName, thread.isPrivateChat, thread.allowNewMessage, isRemoved];
}

// The child is found through `participantParentId`, so the user still counts as a member. With
// null instead of a list, membership is unknown and new messages stay allowed.
test.each([
  ['a group', {}, {}, ['Care team', false, true, false]],
  ['a group that the patient was excluded from', {}, { isExcluded: true }, ['Care team', false, false, true]],
  [
    'a member of the family takes part',
    {},
    { participantId: 'child', participantParentId: 'me' },
    ['Care team', false, true, false],
  ],
  ['a group whose members the service leaves out', { participants: null }, {}, ['Care team', false, true, false]],
  ['coordinators stay behind their doctor', { isCoordinatorChat: true }, {}, ['Dr. Rossi', true, true, false]],
  [
    'for a coordinator it is a group',
    { isCoordinatorChat: true },
    { isCoordinator: true },
    ['Care team', false, true, false],
  ],
  ['doctors among themselves', { isDoctorToDoctorChat: true }, {}, ['Dr. Rossi', true, true, false]],
])('%s', (_name, groupChat, me, expected) => {
  expect(threadOf(groupChat, me)).toEqual(expected);
});

test('a group that cannot be understood is reported, and stands in the list without a name', () => {
  // The number in place of a name makes the preparation fail, although the user's own name
  // wouldn't be part of the group's name. Membership is read from the raw participants, so the
  // patient isn't taken as removed.
  expect(threadOf({ groupChatName: '' }, { participantData: { name: 5 as never } })).toEqual(['', false, true, false]);
  // The mock is shared and never cleared, so this also shows that the groups above were prepared
  // without a report.
  expect(trackError).toHaveBeenCalledOnce();
});
