import type { AssistantMessageFields, FormCustomData } from '../../assistant';
import type { CallCustomData, CallMessageFields } from '../../calls';
import type { ImageRecord } from '../../documents';
import type { PaymentMessageFields } from '../../payments';
import type { RestService } from '../../shell/requests/rest-service';
import type { IsoDate } from '../../shell/requests/wire-types';
import type { Appointment } from './appointment';
import type { Conclusion } from './conclusion';

/** A stored message. Calls, payments, the assistant and forms own what they carry in it. */
export interface ThreadMessage extends CallMessageFields, PaymentMessageFields, AssistantMessageFields {
  _id: string;
  shareId: string;
  /** when the server stored it */
  date: IsoDate;
  /** may be missing or empty */
  message?: string;
  /** written by the patient's side */
  isOutgoing?: boolean;
  /** sender's user id */
  userId?: string;
  /** groups only: on a patient's own private message it would change whose it is */
  messageSender?: { userId: string; isDoctor?: boolean };
  images?: ImageRecord[];
  audio?: VoiceMessage;
  isUrgent?: boolean;
  suspendSendMessage?: boolean;

  systemMessageType?: SystemMessageType | (string & {});
  isSystemMessageCard?: boolean;
  uiMessageType?: 'subscription-msg' | (string & {});
  customMessageData?: CustomMessageData;

  /** JSON text from the server, its record once the message is shown */
  conclusion?: string | Conclusion;
  conclusionType?: ConclusionType | (string & {});
  rated?: boolean;
  rating?: number;
  ratingText?: string;
  campaign?: { name: string; messages: string[]; visible?: boolean };
  /** the message of a case, and the one that a doctor took it */
  isVemoraRequest?: boolean;
  requestTaken?: boolean;
  casePaymentRequest?: unknown;
  /** Set on the device: the case was sent. */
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

/** Members depend on the kind of message. The server may replace the whole record, never a part of it. */
export interface CustomMessageData extends CallCustomData, FormCustomData {
  /** names the card that shows the message */
  messageTemplateId?: string;
  ordavioApt?: Appointment;
  /** id of the document of which this message has the signed copy */
  signedDocumentId?: string;
  [member: string]: unknown;
}

export interface VoiceMessage {
  _id: string;
  images: { _id: string; name: string }[];
  /** seconds */
  audioDuration: number;
}

declare module '../../shell/requests/rest-service' {
  interface RestServices {
    /** New messages go out with the "newMessage" operation, not with `add`. */
    message: RestService<ThreadMessage>;
  }
}
