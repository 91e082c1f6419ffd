import { scheduledDatesHelper } from '../../localization';
import { getInitialsFromName } from '../../profile';
import type { Avatar } from '../model/group-chat';
import type { ThreadRecord } from '../model/thread-record';

/** Row for one conversation, in the list and in the notification of a new message. */
export interface ThreadListItem {
  thread: ThreadRecord;
  threadKey: string;
  otherName: string;
  otherInitials: string;
  otherPic: string;
  isGroup: boolean;
  /** Pictures of the members, if the conversation is a group. */
  avatars: Avatar[];
  unreadMessages: number;
  /** Last message. If there is none, the doctor's specialty. */
  text: string;
  isWaitingForPayment: boolean;
  isThreadMuted: boolean;
  /** Initials of the person whom the conversation is about. Empty if the account has only one person. */
  patientInitials: string;
  patientName: string;
  /** Time of the last message if it is from today, otherwise its date. */
  time: string;
  sortDate: number;
  // Only a clinic's templates use the fields below.
  lastMessageText: string;
  lastMessageDate: Date | null;
  showUnreadMark: number | false;
  messageDateFormatted(): string;
}

export function threadListItem(thread: ThreadRecord, hasFamily: boolean): ThreadListItem {
  const { groupChatDetails, lastMessageDate, lastMessageText, originalShare, unreadMessages } = thread;
  const { firstName = '', lastName = '' } = originalShare;
  const time = lastMessageText && lastMessageDate ? timeText(lastMessageDate) : '';
  return {
    thread,
    threadKey: thread.threadKey,
    otherName: thread.otherName,
    otherInitials: thread.otherInitials,
    otherPic: thread.otherPic,
    isGroup: !thread.isPrivateChat,
    avatars:
      (groupChatDetails?.isAnonymousChat ? groupChatDetails.anonymousAvatars : groupChatDetails?.chatAvatars) ?? [],
    unreadMessages,
    text: lastMessageText || thread.specialtyText,
    isWaitingForPayment: Boolean(originalShare.waitPaymentCase),
    isThreadMuted: Boolean(thread.isThreadMuted),
    patientInitials: hasFamily ? getInitialsFromName(firstName, lastName) : '',
    patientName: hasFamily ? thread.patientName : '',
    time,
    sortDate: (lastMessageDate ?? thread.dateCreated)?.getTime() ?? 0,
    lastMessageText,
    lastMessageDate,
    showUnreadMark: unreadMessages,
    messageDateFormatted: () => time,
  };
}

const timeText = (date: Date): string =>
  scheduledDatesHelper.isToday(date)
    ? scheduledDatesHelper.formatTime(date)
    : scheduledDatesHelper.formatShortDate(date);
