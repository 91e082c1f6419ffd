import { Readable } from 'node:stream';
import { inLanguage } from '../demo/texts';
import { besideRequests } from '../documents/beside-requests';
import type { MergeTask } from '../documents/merge-pages';
import { collection } from '../entities/kinds';
import { Refusal } from '../http/refusal';
import { areKeysOfOnePair } from '../keys';
import { ALREADY_ANSWERED, isSigned } from '../messages/answered-once';
import type { Feature } from '.';

interface MergeRequest extends Omit<MergeTask, 'stored'> {
  imageId: string;
  privateKey: string;
}

/** Whole documents travel here. */
const LARGEST = 100_000_000;

/** Base64 can be joined where a part has a multiple of three bytes. */
const PART = 3 * 2 ** 18;

/** In parts: as one text a scan would need its size many times over, and nobody else would be answered meanwhile. */
function* answerWith({ buffer, byteOffset, length }: Uint8Array): Generator<string> {
  const document = Buffer.from(buffer, byteOffset, length);
  yield '{"file":"data:application/pdf;base64,';
  for (let start = 0; start < length; start += PART) yield document.toString('base64', start, start + PART);
  yield '"}';
}

/** Puts changed pages into a stored document and answers the whole. The stored one stays as it is. */
export const mergePages: Feature = (app) => {
  app.post<{ Body: MergeRequest }>(
    '/mergePages',
    // The body holds the private key.
    { bodyLimit: LARGEST, config: { isSecret: true } },
    async ({ patient, body }, reply) => {
      if (!areKeysOfOnePair(body.privateKey, patient.publicKey ?? ''))
        throw new Refusal(400, 'Your private key is missing or is not the right one.');
      if (isSigned(patient, body.imageId)) throw new Refusal(400, inLanguage(ALREADY_ANSWERED, patient.language));
      // The request doesn't say which member of the family the document belongs to.
      for (const person of [patient, ...patient.family.values()]) {
        const record = collection(person, 'image').find(body.imageId);
        const file = record && (await person.readFile((record.images as { _id: string }[])[0]!._id));
        if (!file) continue;
        const { customFile, pagesNumbers } = body;
        const merged = await besideRequests('mergePages', { stored: file, customFile, pagesNumbers }).catch(() => {
          throw new Refusal(400, 'This document can not be changed.');
        });
        return reply.type('application/json; charset=utf-8').send(Readable.from(answerWith(merged)));
      }
      throw new Refusal(404, 'There is no such file.');
    },
  );
};
