import type { ImageRecord } from '../../src/documents';
import { collection } from '../entities/kinds';
import type { Patient } from '../world';

/** Marks documents as sent, so that the application can warn before a deletion: the doctor would lose them as well. */
export function markSent(patient: Patient, images: Pick<ImageRecord, '_id'>[] = []): void {
  for (const person of [patient, ...patient.family.values()])
    for (const { _id } of images) {
      const documents = collection(person, 'image');
      const document = documents.find(_id);
      if (document && !document.sent) documents.update(document, { sent: true });
    }
}
