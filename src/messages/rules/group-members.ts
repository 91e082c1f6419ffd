import { texts } from '../../localization';
import type { Avatar, GroupChatDetails } from '../model/group-chat';
import { getMe } from './group-chat';

/** Row in the list of a group's members. */
export interface GroupMember extends Avatar {
  participantId: string;
  name: string;
  isPatient: boolean;
  isAdmin: boolean;
  isMe: boolean;
  /** Specialty of a doctor, or sex and age of a patient. */
  participantDesc: string;
}

/** Returns rows for the members who are still in the group. */
export function groupMembers({ isAnonymousChat, participants }: GroupChatDetails, userId?: string): GroupMember[] {
  const me = getMe(participants, userId);
  return participants
    .filter(({ isExcluded }) => !isExcluded)
    .map(({ isChatOrganizer, isDoctor, participantDetails: details, participantId }) => ({
      participantId,
      name: details.name,
      initials: details.initials,
      avatarId: details.avatarId,
      isDoctor: Boolean(isDoctor),
      isPatient: !isDoctor,
      isAdmin: Boolean(isChatOrganizer),
      isMe: participantId === me?.participantId,
      isAnonymous: Boolean(isAnonymousChat && !isDoctor),
      participantDesc: (isDoctor ? details.specialty : details.genderAndAge) ?? '',
    }));
}

/** Returns the text below a member's name. */
export function roleOf({ isAdmin, isAnonymous, isDoctor, participantDesc }: GroupMember): string {
  const patient = isAnonymous ? texts.anonymousPatient : texts.patient;
  const role = isDoctor ? isAdmin && texts.groupAdminLabel : patient;
  return [role, participantDesc].filter(Boolean).join(' • ');
}

interface GroupTitle {
  title: string;
  /** Kind of group, such as an anonymous group. Empty if the title already shows the kind, or if the group is an
   *  ordinary one. */
  subtitle: string;
}

export function groupTitle({ groupChatName, isAnonymousChat, isDiscussionChat }: GroupChatDetails): GroupTitle {
  const kind = (isDiscussionChat && texts.discussionLabel) || (isAnonymousChat && texts.anonymousGroupChatHeaderTitle);
  return groupChatName
    ? { title: groupChatName, subtitle: kind || '' }
    : { title: kind || texts.groupChatHeaderTitle, subtitle: '' };
}
