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

/** Limit for the request body in bytes. The body contains whole documents. */
const LARGEST = 100_000_000;

/** Bytes in each part of the reply: a multiple of three, so that the Base64 texts of the parts can be joined. */
const PART = 3 * 2 ** 18;

/** Yields the reply in parts. As a single text, a large scan would need several times its size in memory and would
 *  block other requests. */
function* answerWith({ buffer, byteOffset, length }: Uint8Array): Generator<string> {
  const document = Buffer.from(buffer, byteOffset, length);
  yield '{"file":"data:application/pdf;base64,';
  for (let start = 0; start < length; start += PART) yield document.toString('base64', start, start + PART);
  yield '"}';
}

/** Route that returns a document with some pages replaced, and leaves the stored document as it is. */
export const mergePages: Feature = (app) => {
  app.post<{ Body: MergeRequest }>(
    '/mergePages',
    // `isSecret` keeps the body out of the recorded requests, because it contains the private key.
    { bodyLimit: LARGEST, config: { isSecret: true } },
    async ({ patient, body }, reply) => {
      if (!areKeysOfOnePair(body.privateKey, patient.publicKey ?? ''))
        throw new Refusal(400, 'Your private key is missing or is not the right one.');
      if (isSigned(patient, body.imageId)) throw new Refusal(400, inLanguage(ALREADY_ANSWERED, patient.language));
      // The request doesn't say which family member the document belongs to, so the documents of all are searched.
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
