import type { DoctorTitle, SpecialtyCode } from '../../doctors';
import type { BirthDate, Sex } from '../../profile';
import type { MultilingualText } from '../../shell/requests/wire-types';

export interface GroupChat {
  groupChatId: string;
  groupChatName?: string;
  /** invitation code */
  groupChatCode?: string;
  participants: Participant[] | null;
  isAnonymousChat?: boolean;
  isDiscussionChat?: boolean;
  isCoordinatorChat?: boolean;
  isDoctorToDoctorChat?: boolean;
  isMutedChat?: boolean;
  settings?: { withoutChatParticipantsInfo?: boolean };
}

export interface Participant {
  /** user id */
  participantId: string;
  /** the account that a family member belongs to */
  participantParentId?: string;
  isDoctor?: boolean;
  /** no longer takes part */
  isExcluded?: boolean;
  isChatOrganizer?: boolean;
  isCoordinator?: boolean;
  /** without it the participant isn't shown */
  participantData?: ParticipantData;
}

export interface ParticipantData {
  name?: MultilingualText;
  profileImageId?: string;
  /** patients */
  sex?: Sex;
  birthDate?: BirthDate;
  birthYear?: number;
  /** doctors */
  title?: DoctorTitle;
  specialty?: SpecialtyCode[];
  customSpecialty?: MultilingualText;
}

export interface PreparedParticipant extends Participant {
  participantDetails: {
    name: string;
    initials: string;
    /** empty: no picture */
    avatarId: string;
    /** doctors */
    shortName?: string;
    specialty?: string;
    /** patients */
    participantRealName?: string;
    genderAndAge?: string;
  };
}

/** A group ready to show, in conversations and in calls. */
export interface GroupChatDetails extends GroupChat {
  participants: PreparedParticipant[];
  chatName: string;
  /** everybody but the patient, those who left included */
  allOthers: PreparedParticipant[];
  otherAvatars: Avatar[];
  anonymousAvatars: Avatar[];
  chatAvatars: Avatar[];
  shouldShowPatientAvatars: boolean;
  /** invitation link */
  chatLink: string;
}

export interface Avatar {
  initials?: string;
  avatarId?: string;
  isDoctor?: boolean;
  isAnonymous?: boolean;
}
