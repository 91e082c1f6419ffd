import type { Share } from '../../doctors';
import type { Participant } from '../model/group-chat';

/** Returns the participant who is the user or a member of the user's family. */
export const getMe = <Member extends Participant>(participants: Member[] | null, userId?: string): Member | undefined =>
  participants?.find(({ participantId, participantParentId }) =>
    [participantId, participantParentId].some((id) => id !== undefined && String(id) === String(userId)),
  );

/** Returns false for groups that are shown like a conversation with one doctor. */
export function checkIsGroupChat({ isGroupChat, groupChat }: Share, userId?: string): boolean {
  if (!isGroupChat) return false;
  if (!groupChat) return true;
  const isForCoordinator = groupChat.isCoordinatorChat && !getMe(groupChat.participants, userId)?.isCoordinator;
  return !isForCoordinator && !groupChat.isDoctorToDoctorChat;
}
