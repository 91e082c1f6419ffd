import { expect, test } from 'vitest';
import type { ImageRecord } from '../../documents';
import { documentsToShow } from './documents-to-show';

const document = (_id: string, name: string, docPdfData?: ImageRecord['docPdfData']) =>
  ({ _id, images: [{ _id, name }], docPdfData }) as ImageRecord;

const message = (day: number, isMine: boolean, ...images: ImageRecord[]) => ({
  images,
  isMine,
  originalDate: new Date(2024, 0, day),
});

const consent = document('d1', 'consent.pdf', { forPatient: true, waitingSign: true });
const asked = message(2, false, consent);

test.each([
  ['nothing was sent back', [], true],
  ['the signed copy was sent back', [message(3, true, document('p1', 'consent.pdf'))], false],
  ['it was signed for an earlier question', [message(1, true, document('p1', 'consent.pdf'))], true],
  ['something else was sent', [message(3, true, document('p1', 'knee.jpg'))], true],
  ['it was sent back as it is', [message(3, true, consent)], true],
  ['the doctor sent it again', [message(3, false, document('d2', 'consent.pdf'))], true],
])('a document to sign, when %s', (_what, others, isWaiting) => {
  const [shown] = documentsToShow(asked, [asked, ...others]);
  expect(shown!.docPdfData!.waitingSign).toBe(isWaiting);
});
