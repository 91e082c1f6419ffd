import type { ImageRecord } from '../../documents';
import type { PreparedMessage } from '../model/prepared-message';

type Sent = Pick<PreparedMessage, 'images' | 'isMine' | 'originalDate' | 'originalMessage'>;

const nameOf = ({ images }: ImageRecord) => images[0]?.name;

const isWaiting = ({ docPdfData }: ImageRecord) => Boolean(docPdfData?.waitingSign);

/** The documents of a message, as far as they still wait for the patient. The signed copy is a document of its own, and the
 *  doctor's one goes on saying that it waits. */
export function documentsToShow({ images = [], originalDate }: Sent, messages: readonly Sent[]): ImageRecord[] {
  if (!images.some(isWaiting)) return images;
  const answers = messages.filter(({ isMine, ...message }) => isMine && message.originalDate > originalDate);
  const signed = new Set(answers.map(({ originalMessage }) => originalMessage.customMessageData?.signedDocumentId));
  const asked = messages.filter(({ isMine }) => !isMine).flatMap((message) => message.images ?? []);
  // Earlier copies don't say whose they are. Clinics give many forms one name: they settle all of them, or none.
  const hasOldCopy = (document: ImageRecord) => {
    const ofName = (records: ImageRecord[] = []) => records.filter((one) => nameOf(one) === nameOf(document));
    const unnamed = answers.filter(({ originalMessage }) => !originalMessage.customMessageData?.signedDocumentId);
    const copies = unnamed.flatMap((message) => ofName(message.images)).filter(({ _id }) => _id !== document._id);
    const waiting = ofName(asked).filter((one) => isWaiting(one) && !signed.has(one._id));
    // A doctor may ask for one twice.
    return copies.length >= new Set(waiting.map(({ _id }) => _id)).size;
  };
  return images.map((document) => {
    const isSigned = isWaiting(document) && (signed.has(document._id) || hasOldCopy(document));
    return isSigned ? { ...document, docPdfData: { ...document.docPdfData, waitingSign: false } } : document;
  });
}
