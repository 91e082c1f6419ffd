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
  // Signed copies from older versions of the application don't say which document they belong to, so they are found by
  // the document's name.
  const hasOldCopy = (document: ImageRecord) => {
    const ofName = (records: ImageRecord[] = []) => records.filter((one) => nameOf(one) === nameOf(document));
    const unnamed = answers.filter(({ originalMessage }) => !originalMessage.customMessageData?.signedDocumentId);
    const copies = unnamed.flatMap((message) => ofName(message.images)).filter(({ _id }) => _id !== document._id);
    // Several documents with the same name may wait for a signature. If two of them wait and there is only one copy, we
    // can't know which one was signed. Both then count as unsigned, so that the patient can still sign them.
    const waiting = ofName(asked).filter((one) => isWaiting(one) && !signed.has(one._id));
    // If a doctor has asked for the same document twice, it is counted only once here, because one signed copy is
    // enough for both requests.
    return copies.length >= new Set(waiting.map(({ _id }) => _id)).size;
  };
  return images.map((document) => {
    const isSigned = isWaiting(document) && (signed.has(document._id) || hasOldCopy(document));
    return isSigned ? { ...document, docPdfData: { ...document.docPdfData, waitingSign: false } } : document;
  });
}
