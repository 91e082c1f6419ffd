import { text } from '../demo/texts';
import type { Patient } from '../world';
import type { StoredMessage } from './conversation';

export const ALREADY_ANSWERED = text(
  'This has been signed or answered already.',
  'Das ist bereits unterschrieben oder beantwortet.',
  'Това вече е подписано или отговорено.',
);

/** The signed copy is a document of its own under the same name, and goes into the conversation that asked for it. */
export function isSigned(patient: Patient, documentId: string): boolean {
  const messages = patient.records('message') as StoredMessage[];
  const documentOf = ({ images }: StoredMessage) => images?.find(({ _id }) => _id === documentId);
  const request = messages.findLast((message) => !message.isOutgoing && documentOf(message)?.docPdfData?.waitingSign);
  if (!request) return false;
  const { name } = documentOf(request)!.images[0]!;
  const isCopy = ({ _id, images: [file] }: NonNullable<StoredMessage['images']>[number]) =>
    _id !== documentId && file?.name === name;
  return messages.some(
    ({ date, images, isOutgoing, shareId }) =>
      isOutgoing && shareId === request.shareId && date > request.date && images?.some(isCopy),
  );
}
