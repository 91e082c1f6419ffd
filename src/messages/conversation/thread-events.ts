import type { DoctorRecord } from '../../doctors';
import type { ImageRecord } from '../../documents';
import type { Conclusion, ConclusionOptions, Prescription } from '../model/conclusion';
import type { PreparedMessage } from '../model/prepared-message';
import type { ThreadRecord } from '../model/thread-record';
import type { MessageData } from '../rules/new-message-body';

/** Events of an open conversation. The message controller and the screen listen to them. */
export interface ThreadEvents {
  /** Asks the listener to send a message. The listener sets `sending`, a promise that resolves with whether the message
   *  was sent. */
  newMessageSend: MessageData & { sending?: Promise<boolean> };
  otherParticipantInfo: { otherParticipant: DoctorRecord };
  openImage: { image: ImageRecord };
  signDocumentEvent: { image: ImageRecord };
  reviewDocumentEvent: { image: ImageRecord };
  viewDiagnosis: { diagnosis: Conclusion; options: ConclusionOptions };
  viewPrescription: { prescription: Prescription; options: ConclusionOptions };
  viewTreatmentPlan: { treatmentPlan: Conclusion; options: ConclusionOptions };

  openCasePayment: { thread: ThreadRecord };
  openConsultationHelp: object;
  continuePrepayment: { thread: ThreadRecord };
  subscribeDoctorSelected: { doctor: DoctorRecord };
  threadLoaded: { thread: ThreadRecord };
  /** The conversation's view is shown, for the first time or again. */
  viewShown: object;

  /** New messages of the other side have arrived. */
  newMessages: { cards: PreparedMessage[] };
  /** Scrolls to the newest message, unless the patient has scrolled up to read older ones. */
  scrollMessages: object;
  scrollMessageIntoView: { messageIndex: number };
  scrollMessageOnTop: { messageIndex: number };
}
