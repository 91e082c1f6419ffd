import type { DoctorRecord, Share } from '../../doctors';
import type { AppointmentCard } from '../appointments/appointment-card';
import type { GroupChatDetails, PreparedParticipant } from './group-chat';

/** One conversation, made from a share and its doctor. */
export interface ThreadRecord {
  _id?: string;
  /** missing: the share isn't stored yet */
  shareId?: string;
  /** `shareId` as text, or empty: names the conversation in lists and caches */
  threadKey: string;
  /** false: shown as a group */
  isPrivateChat: boolean;
  doctorId?: string;
  /** a case for the service's own doctors */
  isVemoraRequest?: boolean;
  requestStatus?: number;
  otherParticipant: DoctorRecord;
  otherName: string;
  otherInitials: string;
  /** address of the picture, or empty */
  otherPic: string;
  specialtyText: string;
  doctorParentHospitalName: string;
  patientInitials: string;
  patientName: string;
  /** the patient may write */
  allowNewMessage: boolean;
  unreadMessages: number;
  lastMessageText: string;
  lastMessageDate: Date | null;
  dateCreated: Date | null;
  originalShare: Share;
  /** Then something ends, such as an appointment or a paid consultation, and the record is to be made anew. */
  validUntil?: number;

  currentVideoApt?: AppointmentCard | null;
  hasCurrentVideoApt?: boolean;
  /** only patients with an appointment may write */
  appointmentRequired?: boolean;

  groupChatParticipants?: PreparedParticipant[];
  groupChatDetails?: GroupChatDetails;
  isThreadMuted?: boolean;
}
