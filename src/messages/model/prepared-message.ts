import type { AssistantMessageFields } from '../../assistant';
import type { CallCardFields } from '../../calls';
import type { DoctorRecord } from '../../doctors';
import type { PaymentCardFields } from '../../payments';
import type { CustomMessageData, ThreadMessage } from './thread-message';

/** Card: one message with everything that the screen shows of it. Calls, payments and the assistant add their own
 *  fields. */
export interface PreparedMessage
  extends CallCardFields,
    PaymentCardFields,
    Pick<
      ThreadMessage,
      'images' | 'audio' | 'isUrgent' | 'isSystemMessageCard' | 'systemMessageType' | 'recordingsReady'
    >,
    Pick<AssistantMessageFields, 'botData' | 'assistantMessageNew'> {
  _id: string;
  originalMessage: ThreadMessage;
  /** Further data of the message. This object belongs to the message and isn't a copy, so it must not be changed
   *  through the card. */
  customD?: CustomMessageData;
  otherParticipant: DoctorRecord;
  /** Index of the card in the conversation. */
  messageIndex: number;

  text: string;
  time: string;
  /** True if the date is shown above the message, because the message is the first one of its day. Otherwise, `date` is
   *  empty. */
  dateVisible: boolean;
  date: string;
  originalDate: Date;

  isMine: boolean;
  isTheirs: boolean;
  senderId?: string;
  otherName?: string;
  otherInitials?: string;
  otherPic?: string;
  otherAvatarId?: string;
  /** True if the sender is a patient in an anonymous group. */
  isAnonymous?: boolean;

  isSeen: boolean;
  /** Position among consecutive messages of the same sender. */
  groupStatus?: 'single' | 'first' | 'middle' | 'last';
  /** True if this card is the last one of its group of bubbles, so that the next card starts a new group. */
  breakingGroup?: boolean;
  /** True for calls, payments and other cards that aren't ordinary messages. Such a card doesn't continue the group of
   *  bubbles above it. */
  noGroup?: boolean;
  uiMessageType: string;
  uiMessageHeader?: string;
  /** Id that selects the component or template for the card. Missing if the card is a plain text bubble. */
  messageTemplateId?: string;
}
