import type { DoctorRecord, Share, SpecialtyCode } from '../../doctors';
import type { CasePayment, CasePaymentResult } from '../../payments';
import { plainCopy } from '../../toolkit';
import type { CaseAnswers } from '../model/case-answers';
import type { ThreadMessage } from '../model/thread-message';

/** Fields that a new message can have in addition to its text. */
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

/** Data of a new case, such as its specialty, its payment and which health data the doctors may see. */
export interface CaseData
  extends Partial<CasePaymentResult>,
    Partial<Pick<Share, 'childId' | 'dataVisibilityType' | 'endDate' | 'profileVisible' | 'startDate'>> {
  specialty?: SpecialtyCode;
  language?: string;
  additionalData?: CaseAnswers;
}

export type MessageFields = Partial<Pick<ThreadMessage, (typeof FIELDS)[number]>>;

/** Message that is about to be sent. */
export interface MessageData extends MessageFields, CasePayment {
  otherParticipant: Pick<DoctorRecord, 'shareId'>;
  messageText?: string;
  /** True if the message may have no text, for example because it only contains a document. */
  allowEmptyText?: boolean;
  /** True if the text was restored from a draft. It may then already have been sent before the page was reloaded. */
  isDraft?: boolean;
  /** Object that identifies the text box. It stays the same while the patient corrects the text, so that `RecordSender`
   *  recognises the corrected message. */
  form?: object;
  /** Data of the new case, if the message begins one. */
  caseData?: CaseData;
}

export interface NewMessageBody extends MessageFields {
  shareId?: string;
  message: string;
  caseData?: CaseData;
}

export function newMessageBody(data: MessageData): NewMessageBody {
  const given = FIELDS.filter((field) => field in data).map((field) => [field, data[field]]);
  return plainCopy({
    shareId: data.otherParticipant.shareId,
    message: data.messageText || '',
    ...Object.fromEntries(given),
    ...(data.caseData && { caseData: data.caseData }),
  });
}
