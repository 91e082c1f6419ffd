import type { DoctorRecord, Share } from '../../doctors';
import type { AppointmentCard } from '../appointments/appointment-card';
import type { GroupChatDetails, PreparedParticipant } from './group-chat';

/** Conversation, created from a share (the connection between a patient and a doctor). */
export interface ThreadRecord {
  _id?: string;
  /** Id of the share. Missing if the share isn't stored on the service yet. */
  shareId?: string;
  /** Key of the conversation in lists and caches: `shareId`, or an empty string if `shareId` is missing. */
  threadKey: string;
  /** False if the conversation is shown as a group. */
  isPrivateChat: boolean;
  doctorId?: string;
  /** True if the conversation is a case for the service's own doctors. */
  isVemoraRequest?: boolean;
  requestStatus?: number;
  otherParticipant: DoctorRecord;
  otherName: string;
  otherInitials: string;
  /** Id of the picture, or an empty string. */
  otherPic: string;
  specialtyText: string;
  doctorParentHospitalName: string;
  patientInitials: string;
  patientName: string;
  /** True if the patient can write in this conversation. */
  allowNewMessage: boolean;
  unreadMessages: number;
  lastMessageText: string;
  lastMessageDate: Date | null;
  dateCreated: Date | null;
  originalShare: Share;
  /** Time at which the record must be created again, because something ends then, such as an appointment. */
  validUntil?: number;

  currentVideoApt?: AppointmentCard | null;
  hasCurrentVideoApt?: boolean;
  /** True if the patient can't write, because the doctor requires a paid appointment and there is none. */
  appointmentRequired?: boolean;

  groupChatParticipants?: PreparedParticipant[];
  groupChatDetails?: GroupChatDetails;
  isThreadMuted?: boolean;
  /** True if the patient was removed from the group. */
  isRemoved?: boolean;
}
