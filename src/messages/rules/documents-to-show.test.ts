/*
 * Checks when `documentsToShow` clears `waitingSign` on a document that the doctor asked the
 * patient to sign. The first test covers a single request whose signed copy can only be matched by
 * name. The second has three requests with the same name, where the id of the original or the
 * number of copies decides.
 */
import { expect, test } from 'vitest';
import type { ImageRecord } from '../../documents';
import type { ThreadMessage } from '../model/thread-message';
import { documentsToShow } from './documents-to-show';

const document = (_id: string, name: string, docPdfData?: ImageRecord['docPdfData']) =>
  ({ _id, images: [{ _id, name }], docPdfData }) as ImageRecord;

/**
 * `isMine` marks what the patient sent. The empty `originalMessage` has no `signedDocumentId`, so
 * such an answer is matched by the document's name.
 */
const message = (day: number, isMine: boolean, ...images: ImageRecord[]) => ({
  images,
  isMine,
  originalDate: new Date(2024, 0, day),
  originalMessage: {} as ThreadMessage,
});

const waits = { forPatient: true, waitingSign: true };
const consent = document('d1', 'consent.pdf', waits);
const asked = message(2, false, consent);

// The third answer is dated day 1, before the request of day 2, so it is no answer to it. In the
// fifth row the same `_id` comes back, which doesn't count as a copy.
test.each([
  ['nothing was sent back', [], true],
  ['the signed copy was sent back', [message(3, true, document('p1', 'consent.pdf'))], false],
  ['it was signed for an earlier question', [message(1, true, document('p1', 'consent.pdf'))], true],
  ['something else was sent', [message(3, true, document('p1', 'knee.jpg'))], true],
  ['it was sent back as it is', [message(3, true, consent)], true],
  ['the doctor sent it again', [message(3, false, document('d2', 'consent.pdf'))], true],
])('a document to sign, when %s', (_what, others, isWaiting) => {
  // `asked` must be in the list as well, because the waiting documents are counted from there.
  // Without it, 0 copies would be enough for 0 waiting documents, and the request would count as
  // signed.
  const [shown] = documentsToShow(asked, [asked, ...others]);
  expect(shown!.docPdfData!.waitingSign).toBe(isWaiting);
});

test('of three consents with one name, each copy settles the one that was signed', () => {
  const [first, second, third] = ['d1', 'd2', 'd3'].map((id) => message(2, false, document(id, 'consent.pdf', waits)));
  const signed = (day: number, signedDocumentId?: string) => ({
    ...message(day, true, document(`copy${day}`, 'consent.pdf')),
    originalMessage: { customMessageData: { signedDocumentId } } as ThreadMessage,
  });
  // Returns the ids that still wait for a signature, after each message has been looked at against
  // the whole list.
  const left = (...copies: (typeof first)[]) => {
    const all = [first!, second!, third!, ...copies.map((copy) => copy!)];
    const shown = all.flatMap((one) => documentsToShow(one, all));
    return shown.filter(({ docPdfData }) => docPdfData?.waitingSign).map(({ _id }) => _id);
  };
  expect(left(signed(3, 'd3'))).toEqual(['d1', 'd2']);
  expect(left(signed(3, 'd3'), signed(4, 'd1'))).toEqual(['d2']);
  // A signed copy without the id of its original could belong to any of the three documents.
  expect(left(signed(3))).toEqual(['d1', 'd2', 'd3']);
  // `d3` is settled by its id, which leaves `d1` and `d2` waiting. Two copies without an id are
  // enough for these two, so both are settled.
  expect(left(signed(3, 'd3'), signed(4), signed(5))).toEqual([]);
});
