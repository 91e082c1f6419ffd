import type { AssociatedDoctor, Share } from '../../src/doctors';
import { type Entity, newId, type Patient, type Person } from '../world';
import { associatedDoctor, directory } from './directory';
import { groupOf } from './group';
import { SPECIALTIES } from './property-tags';
import { daysAgo, inLanguage, type Text, text } from './texts';

const WAITING = 1;
const ACCEPTED = 2;
const REQUEST_SENT = 6;
const PAID = 2;

interface ConversationFacts {
  /** of the doctor; missing: the service's own */
  code?: string;
  /** days ago of the last message */
  last: number;
  unread?: number;
  isOfChild?: boolean;
  /** what else the connection has */
  more?(patient: Patient): Partial<Share>;
  doctor?: Partial<AssociatedDoctor>;
  /** in turn: the patient, the doctor, the patient … */
  messages: Text[];
}

const conversations: ConversationFacts[] = [
  {
    code: 'WEBER',
    last: 0,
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
    messages: [
      text(
        'Good morning, I have measured my blood pressure every second day, as you asked.',
        'Guten Morgen, ich habe wie besprochen jeden zweiten Tag den Blutdruck gemessen.',
        'Добро утро, меря кръвното си през ден, както ме помолихте.',
      ),
      text(
        'Thank you, that helps a lot. Did the headaches get better?',
        'Danke, das hilft sehr. Sind die Kopfschmerzen besser geworden?',
        'Благодаря, това много помага. По-леко ли е главоболието?',
      ),
      text('Yes, only once last week.', 'Ja, letzte Woche nur einmal.', 'Да, миналата седмица само веднъж.'),
      text(
        'Your blood pressure log looks good. Please keep measuring in the morning.',
        'Ihre Blutdruckwerte sehen gut aus. Bitte messen Sie weiter morgens.',
        'Стойностите Ви изглеждат добре. Моля, продължавайте да мерите сутрин.',
      ),
    ],
  },
  {
    code: 'MARTIN',
    last: 2,
    messages: [
      text(
        'My knee hurts again on the stairs.',
        'Mein Knie tut auf der Treppe wieder weh.',
        'Коляното отново ме боли по стълбите.',
      ),
      text(
        'Please rest it for another two days, then start the exercises again.',
        'Bitte schonen Sie es noch zwei Tage und beginnen Sie dann wieder mit den Übungen.',
        'Моля, щадете го още два дни и после започнете отново упражненията.',
      ),
    ],
  },
  {
    code: 'ROSSI',
    last: 6,
    isOfChild: true,
    messages: [
      text('When is the next vaccination due?', 'Wann ist die nächste Impfung fällig?', 'Кога е следващата ваксина?'),
      text(
        'In March. I will send a reminder.',
        'Im März. Ich schicke eine Erinnerung.',
        'През март. Ще изпратя напомняне.',
      ),
    ],
  },
  {
    code: 'PETROV',
    last: 21,
    more: () => ({
      payments: [{ id: newId(), paymentId: newId(), status: PAID, provider: 'stripe', settleDate: daysAgo(22) }],
    }),
    messages: [
      text(
        'Could you renew my prescription?',
        'Könnten Sie mein Rezept verlängern?',
        'Може ли да подновите рецептата ми?',
      ),
      text('It is ready at your pharmacy.', 'Es liegt in Ihrer Apotheke bereit.', 'Готова е и Ви чака в аптеката.'),
    ],
  },
  { code: 'PAPAS', last: 1, doctor: { status: WAITING }, messages: [] },
  {
    code: 'ROSSI',
    last: 4,
    more: groupOf,
    messages: [
      text(
        'Thank you all for looking after us together.',
        'Danke, dass Sie sich gemeinsam um uns kümmern.',
        'Благодаря, че се грижите заедно за нас.',
      ),
      text(
        'With pleasure. We will go through the new results on Friday.',
        'Gern. Am Freitag gehen wir die neuen Befunde durch.',
        'С удоволствие. В петък ще прегледаме новите резултати.',
      ),
    ],
  },
  {
    last: 3,
    doctor: { status: REQUEST_SENT },
    more: ({ language }) => ({
      isVemoraRequest: true,
      requestStatus: 1,
      requestUrgent: false,
      requestData: {
        requestName: inLanguage(text('Neurology', 'Neurologie', 'Неврология'), language),
        specialty: SPECIALTIES.neurology,
        language,
      },
    }),
    messages: [
      text(
        'For two weeks my left hand has been tingling in the morning.',
        'Seit zwei Wochen kribbelt morgens meine linke Hand.',
        'От две седмици сутрин ми изтръпва лявата ръка.',
      ),
    ],
  },
];

function addMessages(patient: Patient, share: Entity, { messages, last }: ConversationFacts, doctorId?: string) {
  const entities = messages.map((message, index): Entity => {
    const date = daysAgo(last, 8, index * 12);
    const isOutgoing = index % 2 === 0;
    return {
      _id: newId(),
      shareId: share._id,
      date,
      dateCreated: date,
      dateUpdated: date,
      message: inLanguage(message, patient.language),
      isOutgoing,
      userId: isOutgoing ? patient.id : doctorId,
    };
  });
  patient.records('message').push(...entities);
  return entities.at(-1);
}

/** The patient's doctors, with what was written so far. */
export function addConnections(patient: Patient, child: Person): void {
  for (const conversation of conversations) {
    const doctor = directory.get(conversation.code ?? '');
    const owner = conversation.isOfChild ? child : patient;
    const { firstName, lastName } = owner.records('profile')[0]!;
    const dateCreated = daysAgo(conversation.last + 30);
    const share: Entity = {
      _id: newId(),
      shortId: newId().slice(-8),
      ...(conversation.isOfChild && { childId: child.id }),
      firstName,
      lastName,
      language: patient.language,
      dateCreated,
      dateUpdated: dateCreated,
      visible: true,
      profileVisible: true,
      dataVisibilityType: 1,
      startDate: null,
      endDate: null,
      payments: [],
      ...conversation.more?.(patient),
    };
    const last = addMessages(patient, share, conversation, doctor?.doctorId);
    if (last) share.dateUpdated = last.date as string;
    share.associatedDoctor = {
      ...(doctor && associatedDoctor(doctor)),
      status: ACCEPTED,
      dateCreated,
      dateStatusUpdated: dateCreated,
      unreadMessages: conversation.unread ?? 0,
      lastMessageText: last?.message ?? '',
      lastMessageDate: last?.date ?? null,
      ...conversation.doctor,
    };
    patient.records('share').push(share);
  }
  // The application compares this date with the newest connection that it knows.
  patient.dates.sharesLastItem = patient
    .records('share')
    .map(({ dateUpdated }) => dateUpdated)
    .toSorted()
    .at(-1)!;
}
