/*
 * Derives the notice about a doctor's coordinators from the thread record and stores it on the
 * conversation's view model. Each new record replaces the whole notice, so a conversation without
 * coordinators gets empty values instead of keeping old ones. Coordinators come either from the
 * doctor's settings or from the group's participants, and both are brought into one shape before
 * the text is made.
 */
import { doctorHelper, fill, texts } from '../../../localization';
import type { MultilingualText } from '../../../shell/requests/wire-types';
import type { PatientThreadViewModel } from '../../conversation/patient-thread-view-model';
import type { Participant } from '../../model/group-chat';
import type { ThreadPart } from '../../model/thread-part';
import type { ThreadRecord } from '../../model/thread-record';

interface CoordinatorUI {
  /** Text about the coordinators, in the user's language. */
  local: string;
  manyCoordinators: boolean;
  showCoordinatorHeader: boolean;
  coordinatorAvatarId: string;
}

declare module '../../conversation/patient-thread-view-model' {
  interface ThreadParts {
    coordinatorUI: CoordinatorUI;
  }
}

interface Coordinator {
  userId: string;
  name?: MultilingualText;
  profileImageId?: string;
  participantData?: Participant;
}

/** Tells the patient that assistants of the doctor (coordinators) read the conversation. Coordinators arrange
 *  consultations. */
export class Coordinators implements ThreadPart {
  constructor(private readonly thread: PatientThreadViewModel) {}

  onThread(thread: ThreadRecord): void {
    this.thread.coordinatorUI = coordinatorUI(coordinatorsOf(thread), thread.otherParticipant.displayName);
  }
}

function coordinatorsOf({ originalShare }: ThreadRecord): Coordinator[] {
  const { _id, associatedDoctor, groupChat, isGroupChat } = originalShare;
  // Without an `_id` on the share, the coordinators in the doctor's settings are used. With one,
  // only members of a group chat count, so other conversations show no notice.
  if (!_id) return (associatedDoctor?.doctorPatientSetting?.coordinators ?? []) as Coordinator[];
  if (!isGroupChat) return [];
  return (groupChat?.participants ?? [])
    .filter(({ isCoordinator }) => isCoordinator)
    .map((participant) => ({
      userId: participant.participantId,
      name: participant.participantData?.name,
      profileImageId: participant.participantData?.profileImageId,
      participantData: participant,
    }));
}

/**
 * A single coordinator is named and can have a picture. With several, the text for many is used,
 * and name and picture stay empty.
 */
export function coordinatorUI(coordinators: Coordinator[], doctorName: string): CoordinatorUI {
  const [coordinator, ...others] = coordinators;
  const ui = { local: '', manyCoordinators: false, showCoordinatorHeader: false, coordinatorAvatarId: '' };
  if (!coordinator) return ui;
  const isOne = others.length === 0;
  const { userId, profileImageId, participantData } = coordinator;
  const names = { doc_name: doctorName, coord_name: isOne ? nameOf(coordinator, participantData) : '' };
  // For example, user `u1` with image `7` gives the avatar id `u1-7`.
  return {
    local: fill((isOne ? texts.coordinatorDesc : texts.coordinatorDescMany) ?? '', names),
    manyCoordinators: !isOne,
    showCoordinatorHeader: true,
    coordinatorAvatarId: isOne && profileImageId ? `${userId}-${profileImageId}` : '',
  };
}

/**
 * Prefers the details from the group chat. Coordinators from the doctor's settings have none, so
 * their own record supplies the name.
 */
const nameOf = (coordinator: Coordinator, participant?: Participant): string =>
  doctorHelper.getDoctorDetails(participant?.participantData ?? coordinator).name;
