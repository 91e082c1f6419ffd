import type { Share } from '../../src/doctors';
import type { Participant } from '../../src/messages';
import { newId, type Patient } from '../world';
import { directory } from './directory';
import { inLanguage, text } from './texts';

const NAME = text('Our care team', 'Unser Behandlungsteam', 'Нашият екип');

function doctor(code: string): Participant {
  const { doctorId, name, profileImageId, specialty, title } = directory.get(code)!;
  return { participantId: doctorId, isDoctor: true, participantData: { name, profileImageId, specialty, title } };
}

/** The patient with three doctors, one of whom looks after the group. */
export function groupOf(patient: Patient): Partial<Share> {
  const [profile] = patient.records('profile') as { firstName?: string; lastName?: string }[];
  const me: Participant = {
    participantId: patient.id,
    participantData: { name: `${profile?.firstName} ${profile?.lastName}`, sex: 2 },
  };
  return {
    isGroupChat: true,
    groupChat: {
      groupChatId: newId(),
      groupChatName: inLanguage(NAME, patient.language),
      groupChatCode: newId().slice(-6),
      participants: [{ ...doctor('ROSSI'), isChatOrganizer: true }, doctor('WEBER'), doctor('PETROV'), me],
    },
  };
}
