import { markRaw } from 'vue';
import { parseDate, scheduledDatesHelper } from '../../localization';
import { parseJson } from '../../shell/storage/stored-value';
import type { Conclusion } from '../model/conclusion';
import type { PreparedMessage } from '../model/prepared-message';
import type { ThreadMessage } from '../model/thread-message';
import type { ThreadRecord } from '../model/thread-record';

/** Values of `uiMessageType` that the application knows. Other values are ignored. */
const UI_MESSAGE_TYPES = ['subscription-msg'];

/** Creates the card for a message. `previous` is the message above it. */
export function prepareCard(
  stored: ThreadMessage,
  previous: ThreadMessage | undefined,
  thread: ThreadRecord,
  userId?: string,
): PreparedMessage {
  const message = withConclusion(stored);
  const originalDate = parseDate(message.date) ?? new Date(0);
  const dateVisible = !previous || !isSameDay(originalDate, parseDate(previous.date));
  return {
    _id: message._id,
    // Vue doesn't need to track the message, because a changed message gets a new card.
    originalMessage: markRaw(message),
    customD: message.customMessageData,
    otherParticipant: thread.otherParticipant,
    messageIndex: 0,

    text: (message.message ?? '').trim(),
    time: scheduledDatesHelper.formatTime(originalDate),
    dateVisible,
    date: dateVisible ? scheduledDatesHelper.formatLongDate(originalDate) : '',
    originalDate,
    images: message.images,
    audio: message.audio,
    isUrgent: message.isUrgent,
    botData: message.botData,
    isSystemMessageCard: message.isSystemMessageCard,
    systemMessageType: message.systemMessageType,
    recordingsReady: message.recordingsReady,
    uiMessageType: UI_MESSAGE_TYPES.includes(message.uiMessageType!) ? message.uiMessageType! : '',

    ...senderOf(message, thread, userId),
    isSeen: false,
    groupStatus: 'single',
  };
}

export const isSameDay = (date: Date, other: Date | null): boolean => date.toDateString() === other?.toDateString();

/** Parses the conclusion of a message. If it isn't valid JSON, it stays a string, and the card shows no details. */
function withConclusion(message: ThreadMessage): ThreadMessage {
  if (typeof message.conclusion !== 'string') return message;
  const conclusion = parseJson<Conclusion>(message.conclusion);
  return conclusion ? { ...message, conclusion } : message;
}

type Sender = Pick<
  PreparedMessage,
  'isMine' | 'isTheirs' | 'senderId' | 'otherName' | 'otherInitials' | 'otherPic' | 'otherAvatarId'
>;

function senderOf(message: ThreadMessage, thread: ThreadRecord, userId?: string): Sender {
  const { messageSender } = message;
  if (message.isOutgoing && !messageSender) return { isMine: true, isTheirs: false, senderId: message.userId };
  if (messageSender && thread.groupChatParticipants) {
    const senderId = messageSender.userId;
    const isMine = String(senderId) === String(userId);
    const details = thread.groupChatParticipants.find(
      ({ participantId, participantParentId }) => participantId === senderId || participantParentId === senderId,
    )?.participantDetails;
    return {
      isMine,
      isTheirs: !isMine,
      senderId,
      // The list of participants may lack a sender who has just joined the group. The message then shows the group's
      // name.
      otherName: details?.name ?? thread.otherName,
      otherInitials: details?.initials,
      otherPic: '',
      otherAvatarId: details?.avatarId,
    };
  }
  const { otherInitials, otherName, otherPic, otherParticipant } = thread;
  return {
    isMine: false,
    isTheirs: true,
    senderId: otherParticipant.shareId,
    otherName,
    otherInitials,
    otherPic,
    otherAvatarId: '',
  };
}
