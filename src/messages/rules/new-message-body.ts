import type { DoctorRecord, Share, SpecialtyCode } from '../../doctors';
import type { CasePayment, CasePaymentResult } from '../../payments';
import { plainCopy } from '../../toolkit';
import type { CaseAnswers } from '../model/case-answers';
import type { ThreadMessage } from '../model/thread-message';

/** What the sender of a message may add to its text. */
const FIELDS = [
  'images',
  'audio',
  'paymentMessage',
  'groupCallRequestStart',
  'callRequestStart',
  'callRequestEnd',
  'callId',
  'callConnected',
  'useVP8',
  'deviceConfig',
  'isAudioCall',
  'hasRecording',
  'version',
  'callDuration',
  'systemMessageType',
  'isSystemMessageCard',
  'uiMessageType',
  'isUrgent',
  'customMessageData',
  'botData',
  'assistantMessage',
  'suspendSendMessage',
] as const satisfies (keyof ThreadMessage)[];

/** All that the patient has answered on the way to a new case. */
export interface CaseData
  extends Partial<CasePaymentResult>,
    Partial<Pick<Share, 'childId' | 'dataVisibilityType' | 'endDate' | 'profileVisible' | 'startDate'>> {
  specialty?: SpecialtyCode;
  language?: string;
  additionalData?: CaseAnswers;
}

export type MessageFields = Partial<Pick<ThreadMessage, (typeof FIELDS)[number]>>;

/** A message to send. */
export interface MessageData extends MessageFields, CasePayment {
  otherParticipant: Pick<DoctorRecord, 'shareId'>;
  messageText?: string;
  /** a message without a text of its own, such as a document */
  allowEmptyText?: boolean;
  /** It was written on a page that may have sent it. */
  isDraft?: boolean;
  /** where it was typed: see `RecordSender` */
  form?: object;
  /** The new case that the message begins. */
  caseData?: CaseData;
}

export interface NewMessageBody extends MessageFields {
  shareId?: string;
  message: string;
  caseData?: CaseData;
}

/** A member that the sender doesn't give isn't sent. */
export function newMessageBody(data: MessageData): NewMessageBody {
  const given = FIELDS.filter((field) => field in data).map((field) => [field, data[field]]);
  return plainCopy({
    shareId: data.otherParticipant.shareId,
    message: data.messageText || '',
    ...Object.fromEntries(given),
    ...(data.caseData && { caseData: data.caseData }),
  });
}
