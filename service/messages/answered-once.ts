import { text } from '../demo/texts';
import type { Patient } from '../world';
import type { StoredMessage } from './conversation';

export const ALREADY_ANSWERED = text(
  'This has been signed or answered already.',
  'Das ist bereits unterschrieben oder beantwortet.',
  'Това вече е подписано или отговорено.',
);

/** Returns whether the patient has signed a document since the doctor last asked for it. */
export function isSigned(patient: Patient, documentId: string): boolean {
  const messages = patient.records('message') as StoredMessage[];
  const isAsked = ({ images, isOutgoing }: StoredMessage) =>
    !isOutgoing && images?.some(({ _id }) => _id === documentId);
  return messages
    .slice(messages.findLastIndex(isAsked))
    .some(({ customMessageData }) => customMessageData?.signedDocumentId === documentId);
}
