/*
 * Supplies the illnesses of two patients as plain data, which `giveIllnesses` turns into
 * conditions, treatments and past events. Days count back from today, so the numbers in a course
 * must fall, and its last entry is the present severity. Symptoms and medicines have to stay
 * within the span of their condition. A medicine without `from` begins with the condition: the
 * paracetamol for the flu runs from day 282 to day 278, which gives answers for days 281, 280 and
 * 279 at three hours each, nine in total.
 */
import { dust } from '../../messages/findings/dust';
import { text } from '../texts';
import { type Illness, medicine, note, symptom } from './illness';

/**
 * The iron deficiency uses this name for a symptom that rises again between two courses of
 * tablets. Its entries 3, 2, 3, 1 are stored as the present severity 1 and the former values 3, 2
 * and 3, replaced 520, 324 and 240 days ago. It ends on day 60, before the condition does on day
 * 32.
 */
const fatigue = text('Fatigue', 'Müdigkeit', 'Умора');
/**
 * In the flu, this symptom has one severity and ends on day 278, when the flu itself only drops to
 * severity 2.
 */
const fever = text('Fever', 'Fieber', 'Висока температура');

/** Illnesses of the daughter, who is 16. Her iron deficiency also shows in her lab results. */
export const daughter: Illness[] = [
  {
    name: dust.name,
    course: [
      [26, 2],
      [9, 1],
    ],
    symptoms: [symptom(text('Sneezing', 'Niesen', 'Кихане'), [[26, 2]])],
    items: [],
  },
  {
    name: text('Acne', 'Akne', 'Акне'),
    course: [
      [210, 3],
      [120, 2],
    ],
    symptoms: [
      symptom(text('Spots on the face', 'Pickel im Gesicht', 'Пъпки по лицето'), [
        [210, 3],
        [120, 2],
      ]),
    ],
    items: [medicine('benzoyl-peroxide', '5 %', { from: 205, hours: [20], reminded: 60 })],
  },
  {
    name: text('Iron deficiency', 'Eisenmangel', 'Недостиг на желязо'),
    course: [
      [612, 3],
      [520, 2],
      [324, 3],
      [240, 2],
    ],
    ended: 32,
    symptoms: [
      symptom(
        fatigue,
        [
          [612, 3],
          [520, 2],
          [324, 3],
          [240, 1],
        ],
        60,
      ),
    ],
    notes: [
      note(
        610,
        'The tablets with orange juice, not with milk.',
        'Die Tabletten mit Orangensaft, nicht mit Milch.',
        'Таблетките с портокалов сок, не с мляко.',
      ),
    ],
    items: [
      medicine('iron', '50 mg', { from: 610, ended: 500, hours: [7] }),
      medicine('iron', '50 mg', { from: 322, ended: 205, hours: [7] }),
    ],
  },
  {
    name: text('Flu', 'Grippe', 'Грип'),
    course: [
      [282, 4],
      [278, 2],
    ],
    ended: 273,
    symptoms: [symptom(fever, [[282, 4]], 278)],
    items: [medicine('paracetamol', '500 mg', { ended: 278, hours: [8, 14, 20] })],
  },
  {
    name: text('Tonsillitis', 'Mandelentzündung', 'Ангина'),
    course: [
      [562, 4],
      [557, 2],
    ],
    ended: 552,
    symptoms: [
      symptom(
        text('Sore throat', 'Halsschmerzen', 'Възпалено гърло'),
        [
          [562, 4],
          [557, 2],
        ],
        552,
      ),
    ],
    items: [medicine('paracetamol', '500 mg', { from: 561, ended: 557, hours: [8, 18] })],
  },
];

/** Illnesses of the grandmother, who is 84. */
export const grandmother: Illness[] = [
  {
    name: text('Type 2 diabetes', 'Typ-2-Diabetes', 'Диабет тип 2'),
    course: [
      [728, 3],
      [410, 2],
    ],
    symptoms: [
      symptom(
        text('Thirst', 'Durst', 'Жажда'),
        [
          [728, 3],
          [560, 2],
        ],
        380,
      ),
    ],
    items: [medicine('metformin', '500 mg', { hours: [8, 18], reminded: 45 })],
  },
  {
    name: text('High blood pressure', 'Bluthochdruck', 'Високо кръвно налягане'),
    course: [
      [728, 3],
      [300, 2],
    ],
    symptoms: [symptom(text('Headache', 'Kopfschmerzen', 'Главоболие'), [[728, 2]], 590)],
    items: [medicine('amlodipine', '5 mg', { hours: [8], reminded: 45 })],
  },
];
