import type { ImageRecord } from '../../documents';
import type { PreparedMessage } from '../model/prepared-message';

type Sent = Pick<PreparedMessage, 'images' | 'isMine' | 'originalDate' | 'originalMessage'>;

const nameOf = ({ images }: ImageRecord) => images[0]?.name;

const isWaiting = ({ docPdfData }: ImageRecord) => Boolean(docPdfData?.waitingSign);

/** Returns a message's documents, without the request to sign those that the patient has already signed. */
export function documentsToShow({ images = [], originalDate }: Sent, messages: readonly Sent[]): ImageRecord[] {
  if (!images.some(isWaiting)) return images;
  const answers = messages.filter(({ isMine, ...message }) => isMine && message.originalDate > originalDate);
  const signed = new Set(answers.map(({ originalMessage }) => originalMessage.customMessageData?.signedDocumentId));
  const asked = messages.filter(({ isMine }) => !isMine).flatMap((message) => message.images ?? []);
  // Old signed copies lack `signedDocumentId`, so they are found by their name. Several documents of that name may wait
  // for a signature. If there are fewer old copies than such documents, we can't know which of the documents were
  // signed. All of them then count as unsigned, so that the patient can still sign them.
  const hasOldCopy = (document: ImageRecord) => {
    const ofName = (records: ImageRecord[] = []) => records.filter((one) => nameOf(one) === nameOf(document));
    const unnamed = answers.filter(({ originalMessage }) => !originalMessage.customMessageData?.signedDocumentId);
    const copies = unnamed.flatMap((message) => ofName(message.images)).filter(({ _id }) => _id !== document._id);
    const waiting = ofName(asked).filter((one) => isWaiting(one) && !signed.has(one._id));
    // The `Set` is needed because a doctor may ask for the same document twice.
    return copies.length >= new Set(waiting.map(({ _id }) => _id)).size;
  };
  return images.map((document) => {
    const isSigned = isWaiting(document) && (signed.has(document._id) || hasOldCopy(document));
    return isSigned ? { ...document, docPdfData: { ...document.docPdfData, waitingSign: false } } : document;
  });
}
