import type { Share } from '../../doctors';
import type { Participant } from '../model/group-chat';

/** The user's own place in a group, or that of a member of the family. */
export const getMe = <Member extends Participant>(participants: Member[] | null, userId?: string): Member | undefined =>
  participants?.find(({ participantId, participantParentId }) =>
    [participantId, participantParentId].some((id) => id !== undefined && String(id) === String(userId)),
  );

/** Some groups look like a conversation with one doctor: those with coordinators, and those between doctors. */
export function checkIsGroupChat({ isGroupChat, groupChat }: Share, userId?: string): boolean {
  if (!isGroupChat) return false;
  if (!groupChat) return true;
  const isForCoordinator = groupChat.isCoordinatorChat && !getMe(groupChat.participants, userId)?.isCoordinator;
  return !isForCoordinator && !groupChat.isDoctorToDoctorChat;
}
