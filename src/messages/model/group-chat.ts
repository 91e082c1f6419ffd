import type { DoctorTitle, SpecialtyCode } from '../../doctors';
import type { BirthDate, Sex } from '../../profile';
import type { MultilingualText } from '../../shell/requests/wire-types';

export interface GroupChat {
  groupChatId: string;
  groupChatName?: string;
  /** Code of the invitation link. */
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
  /** Id of the user or family member. */
  participantId: string;
  /** Id of the account to which a family member belongs. */
  participantParentId?: string;
  isDoctor?: boolean;
  /** True if the participant has left the group or was removed. */
  isExcluded?: boolean;
  isChatOrganizer?: boolean;
  isCoordinator?: boolean;
  /** Participants without this data aren't shown. */
  participantData?: ParticipantData;
}

export interface ParticipantData {
  name?: MultilingualText;
  profileImageId?: string;
  /** The next three fields are only set for patients. */
  sex?: Sex;
  birthDate?: BirthDate;
  birthYear?: number;
  /** The next three fields are only set for doctors. */
  title?: DoctorTitle;
  specialty?: SpecialtyCode[];
  customSpecialty?: MultilingualText;
}

export interface PreparedParticipant extends Participant {
  participantDetails: {
    name: string;
    initials: string;
    /** Id of the picture, or an empty string if there is none. */
    avatarId: string;
    /** The next two fields are only set for doctors. */
    shortName?: string;
    specialty?: string;
    /** The next two fields are only set for patients. */
    participantRealName?: string;
    genderAndAge?: string;
  };
}

/** Group with all names and pictures that conversations and calls show. */
export interface GroupChatDetails extends GroupChat {
  participants: PreparedParticipant[];
  chatName: string;
  /** All participants except the patient, including those who have left the group. */
  allOthers: PreparedParticipant[];
  otherAvatars: Avatar[];
  anonymousAvatars: Avatar[];
  chatAvatars: Avatar[];
  shouldShowPatientAvatars: boolean;
  /** Invitation link. */
  chatLink: string;
}

export interface Avatar {
  initials?: string;
  avatarId?: string;
  isDoctor?: boolean;
  isAnonymous?: boolean;
}
