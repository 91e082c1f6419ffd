import type { ImageRecord } from '../../src/documents';
import { collection } from '../entities/kinds';
import type { Patient } from '../world';

/** Marks documents as sent to a doctor. Before the patient deletes such a document, the application warns that the
 *  doctor will lose it as well. */
export function markSent(patient: Patient, images: Pick<ImageRecord, '_id'>[] = []): void {
  for (const person of [patient, ...patient.family.values()])
    for (const { _id } of images) {
      const documents = collection(person, 'image');
      const document = documents.find(_id);
      if (document && !document.sent) documents.update(document, { sent: true });
    }
}
