import type { Share } from '../../src/doctors';
import type { Participant } from '../../src/messages';
import { addConnection, type Connection, connectionsOf } from '../doctors/connections';
import { Conversation } from '../messages/conversation';
import { newId, type Patient } from '../world';
import { associatedDoctor, directory } from './directory';
import { inLanguage, text } from './texts';

const ACCEPTED = 2;
const NAME = text('Our care team', 'Unser Behandlungs\u00adteam', 'Нашият екип');

function doctor(code: string): Participant {
  const { doctorId, name, profileImageId, specialty, title } = directory.get(code)!;
  return { participantId: doctorId, isDoctor: true, participantData: { name, profileImageId, specialty, title } };
}

/** Returns a group chat of the patient with three doctors, one of whom organises it. */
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

/** Group in which patients talk under invented names while a doctor reads along. */
const openGroup = {
  code: 'DIABETES',
  name: text('Living with diabetes', 'Leben mit Diabetes', 'Живот с диабет'),
  greeting: text(
    'Welcome! Here we talk about everyday life with diabetes. What is on your mind?',
    'Willkommen! Hier geht es um den Alltag mit Diabetes. Was beschäftigt Sie?',
    'Добре дошли! Тук говорим за ежедневието с диабет. Какво Ви вълнува?',
  ),
  others: ['Robin', 'Kim', 'Sascha', 'Alex', 'Toni', 'Nikola'],
};

/** Adds the patient to the group with this code. Returns the existing connection if they are already a member, and
 *  `undefined` if there is no such group. */
export function joinGroup(patient: Patient, typed: string): Connection | undefined {
  const code = typed.trim().toUpperCase();
  const known = connectionsOf(patient).find(({ groupChat }) => groupChat?.groupChatCode?.toUpperCase() === code);
  if (known || code !== openGroup.code) return known;
  const others = openGroup.others.map((name): Participant => ({ participantId: newId(), participantData: { name } }));
  const share = addConnection(patient, {
    isGroupChat: true,
    visible: false,
    profileVisible: false,
    dataVisibilityType: 3,
    // A group is never away, so the away mode of its doctor is left out.
    associatedDoctor: {
      ...associatedDoctor(directory.get('PAPAS')!),
      doctorAwayMode: undefined,
      status: ACCEPTED,
      unreadMessages: 0,
    },
    groupChat: {
      groupChatId: newId(),
      groupChatName: inLanguage(openGroup.name, patient.language),
      groupChatCode: code,
      isAnonymousChat: true,
      isDiscussionChat: true,
      participants: [
        { ...doctor('PAPAS'), isChatOrganizer: true },
        ...others,
        { participantId: patient.id, participantData: { name: 'Charlie', sex: 2 } },
      ],
    },
  });
  Conversation.find(patient, share._id).addTheirs({ message: inLanguage(openGroup.greeting, patient.language) });
  return share;
}
