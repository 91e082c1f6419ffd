import type { AssistantMessageFields, FormCustomData } from '../../assistant';
import type { CallCustomData, CallMessageFields } from '../../calls';
import type { ImageRecord } from '../../documents';
import type { PaymentMessageFields } from '../../payments';
import type { RestService } from '../../shell/requests/rest-service';
import type { IsoDate } from '../../shell/requests/wire-types';
import type { Appointment } from './appointment';
import type { Conclusion } from './conclusion';

/** Message as the service stores it. */
export interface ThreadMessage extends CallMessageFields, PaymentMessageFields, AssistantMessageFields {
  _id: string;
  shareId: string;
  /** Time at which the service stored the message. */
  date: IsoDate;
  /** Text of the message. It can be missing or empty. */
  message?: string;
  /** True if the patient has sent the message. */
  isOutgoing?: boolean;
  /** User id of the sender. */
  userId?: string;
  /** Sender of a message in a group. It must not be set in a conversation with one doctor: there, every message with a
   *  sender is drawn as the doctor's, even if the patient has sent it. */
  messageSender?: { userId: string; isDoctor?: boolean };
  images?: ImageRecord[];
  audio?: VoiceMessage;
  isUrgent?: boolean;
  suspendSendMessage?: boolean;

  systemMessageType?: SystemMessageType | (string & {});
  isSystemMessageCard?: boolean;
  uiMessageType?: 'subscription-msg' | (string & {});
  customMessageData?: CustomMessageData;

  /** Diagnosis, treatment plan or prescription. The service sends it as a JSON string, which is parsed before the
   *  message is shown. */
  conclusion?: string | Conclusion;
  conclusionType?: ConclusionType | (string & {});
  rated?: boolean;
  rating?: number;
  ratingText?: string;
  campaign?: { name: string; messages: string[]; visible?: boolean };
  /** `isVemoraRequest` marks the first message of a case, and `requestTaken` marks the notice that a doctor has taken
   *  the case. */
  isVemoraRequest?: boolean;
  requestTaken?: boolean;
  casePaymentRequest?: unknown;
  /** Marks the notice that the case was sent. This message exists only on the device. */
  requestSent?: boolean;
}

export type SystemMessageType =
  | 'recordingsReady'
  | 'medicalFormCompletedMessage'
  | 'VideoRequestMessage'
  | 'referralRequestMessage'
  | 'referralResponseMessage'
  | 'referralConsentRequestMessage'
  | 'referralConsentResponseMessage'
  | 'doctorConsultationPrepaid'
  | 'doctorDepositPaid'
  | 'prepaymentExtended'
  | 'prepaymentCancelled';

export type ConclusionType =
  'diagnosis' | 'treatmentPlanConclusion' | 'patientPrescription' | 'cannotHelp' | 'visitDoctor';

/** Further data of a message. The fields depend on the kind of message. An update of the message replaces this whole
 *  object, never single fields. */
export interface CustomMessageData extends CallCustomData, FormCustomData {
  /** Id that selects the component or template for the message's card. */
  messageTemplateId?: string;
  ordavioApt?: Appointment;
  /** Id of the original document, if this message contains the signed copy. */
  signedDocumentId?: string;
  [member: string]: unknown;
}

export interface VoiceMessage {
  _id: string;
  images: { _id: string; name: string }[];
  /** Duration in seconds. */
  audioDuration: number;
}

declare module '../../shell/requests/rest-service' {
  interface RestServices {
    /** New messages are sent with the operation "newMessage", not with `add`. */
    message: RestService<ThreadMessage>;
  }
}
