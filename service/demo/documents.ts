import { readFileSync } from 'node:fs';
import type { ImageRecord } from '../../src/documents';
import type { PdfBoxes } from '../../src/documents/model/pdf-boxes';
import { fitSmall, type Size, smallSize } from '../documents/pictures';
import { type Entity, newId, type Patient, type Person } from '../world';
import { headScan, xRay } from './medical-studies';
import { bloodTest } from './papers/blood-test';
import { consentFields, consentForm } from './papers/consent';
import { dischargeLetter, LETTER } from './papers/discharge-letter';
import { hospitalReport } from './papers/hospital-report';
import { OnPaper } from './papers/on-paper';
import { CARD, vaccinationCard } from './papers/vaccination-card';
import { daysAgo, inLanguage, text } from './texts';

/** Name of a file, with its content or a function that draws it for a patient. */
type NamedFile = [name: string, content: Buffer | ((facts: OnPaper) => Promise<Buffer>)];

const read = (name: string): Buffer => readFileSync(new URL(`files/${name}`, import.meta.url));

const knee = read('knee-x-ray.jpg');

/** Film that stands in for every video. */
export const film = Buffer.concat(['start.mp4', 'part0.m4s', 'part1.m4s'].map((part) => read(`clip/${part}`)));

interface DocumentFacts {
  files: NamedFile[];
  docType?: string;
  /** size of the picture, if this service draws it */
  size?: Size;
  description: ReturnType<typeof text>;
  days: number;
  type?: string;
  received?: boolean;
  docPdfData?: PdfBoxes;
}

const documents: DocumentFacts[] = [
  {
    files: [['consent.pdf', consentForm]],
    docType: 'file_pdf',
    description: text('Consent to an MRI scan', 'Einwilligung in eine MRT', 'Съгласие за магнитен резонанс'),
    days: 2,
    received: true,
    docPdfData: { elementsFill: consentFields, forPatient: true, waitingSign: true },
  },
  {
    files: [['knee-exercise.mp4', film]],
    docType: 'file_video',
    description: text('My knee exercise', 'Meine Knieübung', 'Моето упражнение'),
    days: 33,
  },
  {
    files: [1, 2, 3].map((page) => [`discharge-letter-${page}.jpg`, (facts) => dischargeLetter(facts, page - 1)]),
    size: LETTER,
    description: text('Discharge letter, 3 pages', 'Entlassungs\u00adbrief, 3 Seiten', 'Епикриза, 3 страници'),
    days: 34,
  },
  {
    files: [['knee-x-ray.jpg', knee]],
    description: text('Knee, right side', 'Knie, rechts', 'Дясно коляно'),
    days: 34,
    type: '1',
  },
  {
    files: [['knee.dcm', await xRay(knee)]],
    description: text('Knee, from the hospital', 'Knie, vom Krankenhaus', 'Коляно, от болницата'),
    days: 34,
    type: '1',
    received: true,
  },
  {
    files: headScan(),
    description: text('Head scan', 'Schädel\u00adaufnahme', 'Скенер на главата'),
    days: 34,
    type: '2',
    received: true,
  },
  {
    files: [['IMG_20480.jpg', read('rash.jpg')]],
    description: text('Rash on the forearm', 'Ausschlag am Unterarm', 'Обрив на ръката'),
    days: 36,
  },
  {
    files: [['blood-test.pdf', bloodTest]],
    docType: 'file_pdf',
    description: text('Blood test', 'Blut\u00adunter\u00adsuchung', 'Кръвни изследвания'),
    days: 48,
  },
  {
    files: [['hospital-report.pdf', hospitalReport]],
    docType: 'file_pdf',
    description: text('Report of a stay in hospital', 'Kranken\u00adhaus\u00adbericht', 'Епикриза от болница'),
    days: 158,
  },
  {
    files: [['vaccination-card.jpg', vaccinationCard]],
    size: CARD,
    description: text('Vaccination card', 'Impfausweis', 'Ваксинационен картон'),
    days: 200,
  },
];

/** Sizes of the previews, so that lists can reserve the space for them. */
const sizes = await Promise.all(
  documents.map(({ docType, size, files: [first] }) =>
    docType ? undefined : size ? fitSmall(size) : smallSize(first![1] as Buffer),
  ),
);

/** Returns a copy of the patient's document that contains a file of this name, for use in a message. */
export const documentWith = (patient: Person, fileName: string): ImageRecord | undefined => {
  const records = patient.records('image') as (Entity & ImageRecord)[];
  return structuredClone(records.find(({ images }) => images.some(({ name }) => name === fileName)));
};

function addDocument(person: Person, index: number, language: string, days = documents[index]!.days): void {
  const { files, docType = 'file_image', size: _, description, days: __, ...facts } = documents[index]!;
  const date = daysAgo(days);
  const paper = new OnPaper(person, language, date);
  const images = files.map(([name, content]) => {
    const _id = newId();
    person.files.set(_id, typeof content === 'function' ? () => content(paper) : content);
    return { _id, name };
  });
  person.records('image').push({
    ...structuredClone(facts),
    _id: newId(),
    images,
    docType,
    ...(sizes[index] && { thumbnailSize: sizes[index] }),
    description: inLanguage(description, language),
    date,
    dateCreated: date,
    dateUpdated: date,
    category: '',
  });
}

/** Adds one of the demo documents to a person's documents, as if a doctor had just sent it, and returns it. Call this
 *  function only if the person doesn't have the document yet, because it doesn't check that. */
export function giveDocument(person: Person, fileName: string, language: string): ImageRecord {
  const isIt = ({ files }: DocumentFacts) => files.some(([name]) => name === fileName);
  addDocument(person, documents.findIndex(isIt), language, 0);
  return documentWith(person, fileName)!;
}

export function addDocuments(patient: Patient): void {
  for (const index of documents.keys()) addDocument(patient, index, patient.language);
}
