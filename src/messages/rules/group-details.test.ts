/*
 * Checks the names and pictures that `prepareGroupChatDetails` derives for a group, as seen by the
 * user `me`. The first test goes through the sources of the name, from the group's own name down
 * to the general labels. The second covers anonymous groups and the setting that hides the
 * participants.
 */
import { expect, test } from 'vitest';
import { texts } from '../../localization';
import type { GroupChat, Participant } from '../model/group-chat';
import { prepareGroupChatDetails } from './group-details';

// Fills the shared `texts` object in place, because the code under test reads its labels from
// there.
Object.assign(texts, {
  anonymous: 'Anonymous',
  discussionLabel: 'Discussion',
  groupChatLabel: 'Group',
  groupChatNamesAndMore: '{names} and {count} more',
});

const me: Participant = { participantId: 'me', participantData: { name: 'Maria Jensen', birthYear: 1980 } };
const patient = (number: number, fields: Partial<Participant> = {}): Participant => ({
  participantId: `p${number}`,
  participantData: { name: `Anna Berg${number}` },
  ...fields,
});
const doctor: Participant = {
  participantId: 'd1',
  isDoctor: true,
  participantData: { name: 'Otto Klein', profileImageId: '7' },
};
const group = (participants: Participant[], fields: Partial<GroupChat> = {}) =>
  prepareGroupChatDetails({ groupChatId: 'g', participants, ...fields }, 'me');

// With seven other members, five are named and 7 - 5 = 2 are counted. An excluded member isn't
// named, so the user is left alone and the group gets a general label. The member without data in
// the last row is left out entirely.
test.each<[string, Participant[], Partial<GroupChat>]>([
  ['Care team', [me, doctor], { groupChatName: 'Care team' }],
  ['Klein, Anna Berg1', [me, doctor, patient(1)], {}],
  [
    'Anna Berg1, Anna Berg2, Anna Berg3, Anna Berg4, Anna Berg5 and 2 more',
    [me, ...[1, 2, 3, 4, 5, 6, 7].map((number) => patient(number))],
    {},
  ],
  ['Group', [me, patient(1, { isExcluded: true })], {}],
  ['Discussion', [me, patient(1, { isExcluded: true })], { isDiscussionChat: true }],
  ['Anonymous', [me, patient(1, { participantData: { name: '' } }), { participantId: 'without data' }], {}],
])('is called "%s"', (name, participants, fields) => {
  expect(group(participants, fields).chatName).toBe(name);
});

test('an anonymous group shows one face and a mask; nobody is shown where that is switched off', () => {
  const anonymous = group([doctor, me, patient(1)], { isAnonymousChat: true });
  // The face is that of the first active participant, here the doctor, and its `avatarId` joins
  // the participant's id and the picture's id.
  expect(anonymous.anonymousAvatars).toEqual([
    { avatarId: 'd1-7', initials: 'OK', isDoctor: true },
    { isAnonymous: true },
  ]);
  // Only the patient is masked; doctors stay recognizable in an anonymous group.
  expect(anonymous.otherAvatars.map(({ isAnonymous }) => Boolean(isAnonymous))).toEqual([false, true]);
  expect(anonymous.shouldShowPatientAvatars).toBe(false);
  const hidden = group([doctor, me, patient(1)], {
    isAnonymousChat: true,
    settings: { withoutChatParticipantsInfo: true },
  });
  // `chatAvatars` is empty because it is derived from `otherAvatars`.
  expect([hidden.otherAvatars, hidden.anonymousAvatars, hidden.chatAvatars]).toEqual([[], [], []]);
});
