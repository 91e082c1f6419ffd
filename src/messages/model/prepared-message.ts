import type { AssistantMessageFields } from '../../assistant';
import type { CallCardFields } from '../../calls';
import type { DoctorRecord } from '../../doctors';
import type { PaymentCardFields } from '../../payments';
import type { CustomMessageData, ThreadMessage } from './thread-message';

/** One message on the screen. Calls, payments and the assistant add their own fields. */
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
  /** the message's own record, not a copy: don't write into it */
  customD?: CustomMessageData;
  otherParticipant: DoctorRecord;
  /** position in the conversation */
  messageIndex: number;

  text: string;
  time: string;
  /** the first of its day; `date` is then the day's text, else empty */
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
  /** a patient in an anonymous group */
  isAnonymous?: boolean;

  isSeen: boolean;
  /** place among neighbours of the same sender */
  groupStatus?: 'single' | 'first' | 'middle' | 'last';
  /** the next message starts a new group; with `noGroup` this one stands alone */
  breakingGroup?: boolean;
  noGroup?: boolean;
  uiMessageType: string;
  uiMessageHeader?: string;
  /** the card that shows it, if not a plain bubble */
  messageTemplateId?: string;
}
