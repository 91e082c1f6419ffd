import type { ImageRecord } from '../../documents';
import type { PreparedMessage } from '../model/prepared-message';

type Sent = Pick<PreparedMessage, 'images' | 'isMine' | 'originalDate'>;

const nameOf = ({ images }: ImageRecord) => images[0]?.name;

/** The documents of a message, as far as they still wait for the patient. The signed copy is a document of its own under the
 *  same name, and the doctor's one goes on saying that it waits. */
export function documentsToShow({ images = [], originalDate }: Sent, messages: readonly Sent[]): ImageRecord[] {
  if (!images.some(({ docPdfData }) => docPdfData?.waitingSign)) return images;
  const answers = messages.filter(({ isMine, ...message }) => isMine && message.originalDate > originalDate);
  const copies = answers.flatMap((message) => message.images ?? []);
  return images.map((document) => {
    const isSigned = copies.some((copy) => copy._id !== document._id && nameOf(copy) === nameOf(document));
    return isSigned ? { ...document, docPdfData: { ...document.docPdfData, waitingSign: false } } : document;
  });
}
