import { readFileSync } from 'node:fs';
import type { ImageRecord } from '../../src/documents';
import type { PdfBoxes } from '../../src/documents/model/pdf-boxes';
import { smallSize } from '../documents/pictures';
import { type Entity, newId, type Patient, type Person } from '../world';
import { headScan, xRay } from './medical-studies';
import { consentFields, pdfDocuments } from './pdf-documents';
import { daysAgo, inLanguage, text } from './texts';

type NamedFile = [name: string, bytes: Buffer];

const file = (name: string, shownName = name): NamedFile => [
  shownName,
  readFileSync(new URL(`files/${name}`, import.meta.url)),
];

const knee = file('knee-x-ray.jpg');

/** All videos play it. */
export const film = Buffer.concat(['start.mp4', 'part0.m4s', 'part1.m4s'].map((part) => file(`clip/${part}`)[1]));

/** made for this service */
const made = (name: keyof typeof pdfDocuments): NamedFile => [name, pdfDocuments[name]];

interface DocumentFacts {
  files: NamedFile[];
  docType?: string;
  description: ReturnType<typeof text>;
  days: number;
  type?: string;
  received?: boolean;
  docPdfData?: PdfBoxes;
}

const documents: DocumentFacts[] = [
  {
    files: [file('rash.jpg', 'IMG_20480.jpg')],
    description: text('Rash on the forearm', 'Ausschlag am Unterarm', 'Обрив на ръката'),
    days: 3,
  },
  {
    files: [made('consent.pdf')],
    docType: 'file_pdf',
    description: text('Consent to an examination', 'Einwilligung in eine Unter\u00adsuchung', 'Съгласие за изследване'),
    days: 2,
    received: true,
    docPdfData: { elementsFill: consentFields, forPatient: true, waitingSign: true },
  },
  {
    files: [made('hospital-report.pdf')],
    docType: 'file_pdf',
    description: text('Report of a stay in hospital', 'Kranken\u00adhaus\u00adbericht', 'Епикриза от болница'),
    days: 90,
  },
  {
    files: [file('blood-test.pdf')],
    docType: 'file_pdf',
    description: text('Blood test', 'Blut\u00adunter\u00adsuchung', 'Кръвни изследвания'),
    days: 12,
  },
  {
    files: [['knee-exercise.mp4', film]],
    docType: 'file_video',
    description: text('My knee exercise', 'Meine Knieübung', 'Моето упражнение'),
    days: 20,
  },
  {
    files: [knee],
    description: text('Knee, right side', 'Knie, rechts', 'Дясно коляно'),
    days: 30,
    type: '1',
  },
  {
    files: [['knee.dcm', await xRay(knee[1])]],
    description: text('Knee, from the hospital', 'Knie, vom Krankenhaus', 'Коляно, от болницата'),
    days: 31,
    type: '1',
    received: true,
  },
  {
    files: [1, 2, 3].map((page) => file(`discharge-letter-${page}.jpg`)),
    description: text('Discharge letter, 3 pages', 'Entlassungs\u00adbrief, 3 Seiten', 'Епикриза, 3 страници'),
    days: 45,
  },
  {
    files: headScan(),
    description: text('Head scan', 'Schädel\u00adaufnahme', 'Скенер на главата'),
    days: 90,
    type: '2',
    received: true,
  },
  {
    files: [file('vaccination-card.jpg')],
    description: text('Vaccination card', 'Impfausweis', 'Ваксинационен картон'),
    days: 200,
  },
];

/** Pictures say how large their small one is, so that lists keep its place. */
const sizes = await Promise.all(
  documents.map(({ docType, files: [first] }) => (docType ? undefined : smallSize(first![1]))),
);

/** The patient's document with a file of this name, as messages carry it. */
export const documentWith = (patient: Person, fileName: string): ImageRecord | undefined => {
  const records = patient.records('image') as (Entity & ImageRecord)[];
  return structuredClone(records.find(({ images }) => images.some(({ name }) => name === fileName)));
};

function addDocument(person: Person, index: number, language: string): void {
  const { files, docType = 'file_image', description, days, ...facts } = documents[index]!;
  const date = daysAgo(days, 11, 20);
  const images = files.map(([name, bytes]) => {
    const _id = newId();
    person.files.set(_id, bytes);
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

/** What a doctor sends to somebody who doesn't have it yet. */
export function giveDocument(person: Person, fileName: string, language: string): ImageRecord | undefined {
  const isIt = ({ files }: DocumentFacts) => files.some(([name]) => name === fileName);
  addDocument(person, documents.findIndex(isIt), language);
  return documentWith(person, fileName);
}

export function addDocuments(patient: Patient): void {
  for (const index of documents.keys()) addDocument(patient, index, patient.language);
}
