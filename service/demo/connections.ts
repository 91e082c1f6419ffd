import type { AssociatedDoctor, Share } from '../../src/doctors';
import { connectionWith } from '../doctors/connections';
import { overviewOf } from '../messages/summary';
import { type Entity, newId, type Patient, type Person } from '../world';
import { associatedDoctor, directory, played } from './directory';
import { groupOf } from './group';
import { SPECIALTIES, specialtyNames } from './property-tags';
import { checkUp, support, takenCase, waitingCase } from './stories/cases';
import { careTeam, child, familyDoctor, nextConsultation } from './stories/family';
import { heart } from './stories/heart';
import { knee } from './stories/knee';
import { type Day, tell } from './stories/story';
import { addYears, YEARS } from './stories/years';
import { daysAgo, inLanguage, multilingual, text } from './texts';

const WAITING = 1;
const ACCEPTED = 2;
const REQUEST_SENT = 6;
const TAKEN = 7;

interface ConversationFacts {
  /** code of the doctor; missing for a case that no doctor has taken yet, and for the service's support */
  code?: string;
  unread?: number;
  isOfChild?: boolean;
  /** returns further fields of the connection */
  more?(patient: Patient): Partial<Share>;
  doctor?: Partial<AssociatedDoctor>;
  story: Day[];
}

const caseFor = (specialty: keyof typeof specialtyNames, requestStatus: number) => (patient: Patient) => ({
  isVemoraRequest: true,
  requestStatus,
  requestUrgent: false,
  requestData: {
    requestName: inLanguage(specialtyNames[specialty], patient.language),
    specialty: SPECIALTIES[specialty],
    language: patient.language,
  },
});

const conversations: ConversationFacts[] = [
  {
    code: 'WEBER',
    unread: 1,
    more: () => ({
      currentSubscription: {
        planConsultations: 10,
        planMonths: 12,
        remainingCount: 7,
        date: daysAgo(60),
        expiryDate: daysAgo(-305),
        subscriptionPrice: { price: 350, currency: 'EUR' },
        planConsultationSetting: {},
      },
    }),
    story: heart,
  },
  { code: 'MARTIN', story: knee },
  { code: 'ROSSI', isOfChild: true, story: child },
  { code: 'PETROV', story: familyDoctor },
  { code: 'PAPAS', doctor: { status: WAITING }, story: [] },
  { code: 'ROSSI', more: groupOf, story: careTeam },
  { doctor: { status: REQUEST_SENT }, more: caseFor('neurology', 1), story: waitingCase },
];

/** Further conversations, which visitors of the demo have, but most patients of tests don't. */
const furtherConversations: ConversationFacts[] = [
  // The doctor's assistant offers to ask about symptoms if nobody has written for some time. The last message of this
  // conversation is old enough for that.
  { code: 'D1000', doctor: { doctorHasAssistant: true }, story: checkUp },
  { code: 'KOLEVA', doctor: { status: TAKEN }, more: caseFor('dermatology', 2), unread: 2, story: takenCase },
  {
    doctor: {
      ...played,
      doctorId: '5f00000000000000000000c1',
      isVemoraSupport: true,
      doctorName: multilingual(text('Vemora Support', 'Vemora-Support', 'Поддръжка на Vemora')),
    },
    story: support,
  },
];

function addConversation(patient: Patient, member: Person, conversation: ConversationFacts): void {
  const doctor = directory.get(conversation.code ?? '');
  const owner = conversation.isOfChild ? member : patient;
  const { firstName, lastName } = owner.records('profile')[0]!;
  const dateCreated = daysAgo((conversation.story[0]?.ago ?? 1) + 1);
  const share: Entity & Share = {
    _id: newId(),
    shortId: newId().slice(-8),
    ...(conversation.isOfChild && { childId: member.id }),
    firstName: String(firstName),
    lastName: String(lastName),
    language: patient.language,
    dateCreated,
    dateUpdated: dateCreated,
    visible: true,
    profileVisible: true,
    dataVisibilityType: 1,
    startDate: null,
    endDate: null,
    payments: [],
    associatedDoctor: {
      ...(doctor && associatedDoctor(doctor)),
      status: ACCEPTED,
      dateCreated,
      dateStatusUpdated: dateCreated,
      ...conversation.doctor,
    },
    ...conversation.more?.(patient),
  };
  goOn(patient, share, conversation.story);
  share.associatedDoctor!.unreadMessages = conversation.unread ?? 0;
  patient.records('share').push(share);
}

function goOn(patient: Patient, share: Entity & Share, story: Day[]): void {
  const messages = tell(patient, share, story);
  const last = messages.at(-1);
  if (!last) return;
  share.dateUpdated = last.date;
  Object.assign(share.associatedDoctor!, overviewOf(messages, patient.language));
  // Marks all messages before the doctor's last one as read by the doctor.
  const answer = messages.findLast(({ isOutgoing }) => !isOutgoing);
  if (answer) Object.assign(share, { lastSeenMessageDate: answer.date, dateAnswered: answer.date });
}

/** Adds the patient's doctors, with their conversations so far. */
export function addConnections(patient: Patient, member: Person): void {
  for (const conversation of conversations) addConversation(patient, member, conversation);
  noteNewest(patient);
}

/** Adds more kinds of conversations, and years of messages with the family doctor. */
export function addFurtherConversations(patient: Patient): void {
  for (const conversation of furtherConversations) addConversation(patient, patient, conversation);
  const familyDoctorId = directory.get('PETROV')!.doctorId;
  const share = connectionWith(patient, familyDoctorId)!;
  share.dateCreated = daysAgo(YEARS * 365);
  addYears(patient, share);
  goOn(patient, share, nextConsultation);
  noteNewest(patient);
}

/** Adds many conversations, for tests of long lists. */
export function addConversations(patient: Patient, count: number): void {
  const codes = [...directory.keys()];
  for (let index = 0; index < count; index++)
    addConversation(patient, patient, { code: codes[index % codes.length]!, story: checkUp });
  noteNewest(patient);
}

/** Stores when a connection last changed, so that the application notices that its cached list is old. */
function noteNewest(patient: Patient): void {
  const dates = patient.records('share').map(({ dateUpdated }) => dateUpdated);
  patient.dates.sharesLastItem = dates.toSorted().at(-1)!;
}
