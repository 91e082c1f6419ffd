import { readFileSync } from 'node:fs';
import type { PdfBoxes } from '../../src/documents/model/pdf-boxes';
import { newId, type Patient } from '../world';
import { consentFields, pdfDocuments } from './pdf-documents';
import { daysAgo, inLanguage, text } from './texts';

const file = (name: string): Buffer => readFileSync(new URL(`files/${name}`, import.meta.url));

const files = {
  ...pdfDocuments,
  'blood-test.pdf': file('blood-test.pdf'),
  'blood-test.jpg': file('blood-test.jpg'),
  'knee-x-ray.jpg': file('knee-x-ray.jpg'),
  'vaccination-card.jpg': file('vaccination-card.jpg'),
};

interface DocumentFacts {
  name: keyof typeof files;
  thumbnail?: keyof typeof files;
  size: { width: number; height: number };
  docType: string;
  description: ReturnType<typeof text>;
  days: number;
  docPdfData?: PdfBoxes;
}

const documents: DocumentFacts[] = [
  {
    name: 'consent.pdf',
    size: { width: 595, height: 842 },
    docType: 'file_pdf',
    description: text('Consent to an examination', 'Einwilligung in eine Untersuchung', 'Съгласие за изследване'),
    days: 2,
    docPdfData: { elementsFill: consentFields, forPatient: true, waitingSign: true },
  },
  {
    name: 'hospital-report.pdf',
    size: { width: 595, height: 842 },
    docType: 'file_pdf',
    description: text('Report of a stay in hospital', 'Krankenhausbericht', 'Епикриза от болница'),
    days: 90,
  },
  {
    name: 'blood-test.pdf',
    thumbnail: 'blood-test.jpg',
    size: { width: 595, height: 842 },
    docType: 'file_pdf',
    description: text('Blood test', 'Blutuntersuchung', 'Кръвни изследвания'),
    days: 12,
  },
  {
    name: 'knee-x-ray.jpg',
    thumbnail: 'knee-x-ray.jpg',
    size: { width: 600, height: 800 },
    docType: 'file_image',
    description: text('Knee, right side', 'Knie, rechts', 'Дясно коляно'),
    days: 30,
  },
  {
    name: 'vaccination-card.jpg',
    thumbnail: 'vaccination-card.jpg',
    size: { width: 800, height: 600 },
    docType: 'file_image',
    description: text('Vaccination card', 'Impfausweis', 'Ваксинационен картон'),
    days: 200,
  },
];

export function addDocuments(patient: Patient): void {
  const store = (name: keyof typeof files) => {
    const id = newId();
    patient.files.set(id, files[name]);
    return id;
  };
  for (const { name, thumbnail, size, docType, description, days, docPdfData } of documents) {
    const date = daysAgo(days, 11, 20);
    patient.records('image').push({
      _id: newId(),
      images: [{ _id: store(name), name }],
      ...(thumbnail && { thumbnailId: store(thumbnail) }),
      thumbnailSize: size,
      docType,
      description: inLanguage(description, patient.language),
      date,
      dateCreated: date,
      dateUpdated: date,
      type: '1',
      category: '',
      ...(docPdfData && { received: true, docPdfData: structuredClone(docPdfData) }),
    });
  }
}
