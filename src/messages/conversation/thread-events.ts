import type { DoctorRecord } from '../../doctors';
import type { ImageRecord } from '../../documents';
import type { Conclusion, ConclusionOptions, Prescription } from '../model/conclusion';
import type { PreparedMessage } from '../model/prepared-message';
import type { ThreadRecord } from '../model/thread-record';
import type { MessageData } from '../rules/new-message-body';

/** What a conversation asks of the messages controller, and tells its screen. */
export interface ThreadEvents {
  /** Whoever sends it says by `sending` whether it arrives. */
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
  /** It is in front, for the first time or again. */
  viewShown: object;

  /** The other side has written. */
  newMessages: { cards: PreparedMessage[] };
  /** To the end, if that is where the user reads. */
  scrollMessages: object;
  scrollMessageIntoView: { messageIndex: number };
  scrollMessageOnTop: { messageIndex: number };
}
