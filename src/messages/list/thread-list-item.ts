import { scheduledDatesHelper } from '../../localization';
import { getInitialsFromName } from '../../profile';
import type { Avatar } from '../model/group-chat';
import type { ThreadRecord } from '../model/thread-record';

/** One row of the list of conversations, and of the notice of a new message. */
export interface ThreadListItem {
  thread: ThreadRecord;
  threadKey: string;
  otherName: string;
  otherInitials: string;
  otherPic: string;
  isGroup: boolean;
  /** of a group */
  avatars: Avatar[];
  unreadMessages: number;
  /** The last message, else the doctor's specialty. */
  text: string;
  isWaitingForPayment: boolean;
  isThreadMuted: boolean;
  /** for whom the conversation is, where there are several */
  patientInitials: string;
  patientName: string;
  /** time of today, else a short date */
  time: string;
  sortDate: number;
  // Markup of editions knows these.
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
