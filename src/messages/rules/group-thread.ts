import type { Services } from '../../shell/services';
import type { GroupChat, GroupChatDetails } from '../model/group-chat';
import type { ThreadRecord } from '../model/thread-record';
import { checkIsGroupChat, getMe } from './group-chat';
import { emptyGroupChatDetails, prepareGroupChatDetails } from './group-details';

type Needs = Pick<Services, 'reports' | 'user'>;

/** Adds a group's name and participants to its conversation. */
export function completeGroupThread(thread: ThreadRecord, services: Needs): void {
  const { originalShare, otherParticipant } = thread;
  const { groupChat, isGroupChat } = originalShare;
  if (!isGroupChat || !groupChat) return;
  const details = groupDetailsOf(groupChat, services);
  thread.groupChatParticipants = details.participants;
  thread.groupChatDetails = details;
  thread.isThreadMuted = Boolean(groupChat.isMutedChat);
  otherParticipant.groupChat = groupChat;
  otherParticipant.isGroupParticipant = true;
  const userId = services.user.id;
  // `checkIsGroupChat` is also false for a group that is shown like a conversation with one doctor. Such a group keeps
  // the doctor's name.
  if (!checkIsGroupChat(originalShare, userId)) return;
  const me = getMe(groupChat.participants, userId);
  thread.isPrivateChat = false;
  // Without a list of participants, it isn't known whether the patient was removed. The patient then counts as a
  // member.
  thread.isRemoved = Boolean(groupChat.participants && (!me || me.isExcluded));
  thread.allowNewMessage = !thread.isRemoved;
  thread.otherName = details.chatName;
  otherParticipant.name = details.chatName;
  otherParticipant.initials = '';
}

export function groupDetailsOf(groupChat: GroupChat, { reports, user }: Needs): GroupChatDetails {
  try {
    return prepareGroupChatDetails(groupChat, user.id);
  } catch (error) {
    reports.trackError(`Error while preparing group chat details: ${error}`);
    return emptyGroupChatDetails(groupChat);
  }
}
