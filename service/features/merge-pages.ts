import { PDFDocument } from 'pdf-lib';
import { collection } from '../entities/kinds';
import { Refusal } from '../http/refusal';
import { areKeysOfOnePair } from '../keys';
import type { Feature } from '.';

interface MergeRequest {
  /** data address of a PDF with the changed pages alone */
  customFile: string;
  /** which ones they are, from 1 */
  pagesNumbers: number[];
  imageId: string;
  privateKey: string;
}

const DATA_ADDRESS = /^data:application\/pdf;base64,/;

/** Whole documents travel here. */
const LARGEST = 100_000_000;

async function merge(stored: Buffer, { customFile, pagesNumbers }: MergeRequest): Promise<string> {
  const document = await PDFDocument.load(stored);
  if (pagesNumbers.length) {
    const changed = await PDFDocument.load(customFile.replace(DATA_ADDRESS, ''));
    const pages = await document.copyPages(changed, changed.getPageIndices());
    for (const [index, number] of pagesNumbers.entries()) {
      document.removePage(number - 1);
      document.insertPage(number - 1, pages[index]!);
    }
  }
  return document.saveAsBase64({ dataUri: true });
}

/** Puts changed pages into a stored document and answers the whole. The stored one stays as it is. */
export const mergePages: Feature = (app) => {
  app.post<{ Body: MergeRequest }>(
    '/mergePages',
    // The body holds the private key.
    { bodyLimit: LARGEST, config: { isSecret: true } },
    async ({ patient, body }) => {
      if (!areKeysOfOnePair(body.privateKey, patient.publicKey ?? ''))
        throw new Refusal(400, 'Your private key is missing or is not the right one.');
      // The request doesn't say which member of the family the document belongs to.
      for (const person of [patient, ...patient.family.values()]) {
        const record = collection(person, 'image').find(body.imageId);
        const file = record && person.files.get((record.images as { _id: string }[])[0]!._id);
        if (file) return { file: await merge(file, body) };
      }
      throw new Refusal(404, 'There is no such file.');
    },
  );
};
