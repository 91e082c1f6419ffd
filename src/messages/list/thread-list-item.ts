import { getNames, scheduledDatesHelper } from '../../localization';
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
}

export function threadListItem(thread: ThreadRecord, hasFamily: boolean): ThreadListItem {
  const { groupChatDetails, lastMessageDate, originalShare } = thread;
  const { firstName = '', lastName = '' } = originalShare;
  return {
    thread,
    threadKey: thread.threadKey,
    otherName: thread.otherName,
    otherInitials: thread.otherInitials,
    otherPic: thread.otherPic,
    isGroup: !thread.isPrivateChat,
    avatars:
      (groupChatDetails?.isAnonymousChat ? groupChatDetails.anonymousAvatars : groupChatDetails?.chatAvatars) ?? [],
    unreadMessages: thread.unreadMessages,
    text: thread.lastMessageText || thread.specialtyText,
    isWaitingForPayment: Boolean(originalShare.waitPaymentCase),
    isThreadMuted: Boolean(thread.isThreadMuted),
    patientInitials: hasFamily ? getNames(`${firstName} ${lastName}`).initials : '',
    patientName: hasFamily ? `${firstName} ${lastName}`.trim() : '',
    time: thread.lastMessageText && lastMessageDate ? timeText(lastMessageDate) : '',
    sortDate: (lastMessageDate ?? thread.dateCreated)?.getTime() ?? 0,
  };
}

const timeText = (date: Date): string =>
  scheduledDatesHelper.isToday(date)
    ? scheduledDatesHelper.formatTime(date)
    : scheduledDatesHelper.formatShortDate(date);
