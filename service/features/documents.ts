import { readFile } from 'node:fs/promises';
import type { FastifyRequest } from 'fastify';
import { shownPicture, smallPicture } from '../documents/pictures';
import { sendFile } from '../documents/send-file';
import { MOST_BYTES, saveUpload } from '../documents/upload';
import { collection } from '../entities/kinds';
import { pathValues } from '../http/path-values';
import { readForm } from '../http/read-form';
import { Refusal } from '../http/refusal';
import { requireKey, sharedRecords } from '../http/visitor';
import { areKeysOfOnePair } from '../keys';
import type { Patient, Person, World } from '../world';
import type { Feature } from '.';

const clip = new URL('../demo/files/clip/', import.meta.url);

const missing = () => new Refusal(404, 'There is no such file.');

async function fileOf(person: Person, recordId: unknown, fileId: unknown): Promise<{ name: string; bytes: Buffer }> {
  const record = collection(person, 'image').find(String(recordId));
  const images = (record?.images ?? []) as { _id: string; name: string }[];
  const file = images.find(({ _id }) => _id === fileId);
  const bytes = file && (await person.readFile(file._id));
  if (!bytes) throw missing();
  return { name: file.name, bytes };
}

/** Returns the people whose files a request may open. `userId` and `key` come from the request's path. */
function openWithKey(world: World, request: FastifyRequest, userId: unknown, key: unknown): Person[] {
  // People with a link to shared records have no key. They send the share's id in the query or as `userId`.
  const shared = sharedRecords(world, request) ?? sharedRecords(world, request, String(userId));
  if (shared) return [shared];
  const patient = world.patients.get(String(userId));
  if (!patient || !areKeysOfOnePair(String(key), patient.publicKey ?? '')) throw missing();
  return familyOf(patient);
}

/** Returns the patient and all family members. A document is searched among the documents of all of them: its id is
 *  unique, so a request needn't name the person. */
const familyOf = (patient: Patient): Person[] => [patient, ...patient.family.values()];

const ownerOf = (people: Person[], recordId: unknown): Person => {
  const owner = people.find((person) => collection(person, 'image').find(String(recordId)));
  if (!owner) throw missing();
  return owner;
};

/** Routes for uploading, showing and downloading the files of documents. */
export const documents: Feature = (app, world) => {
  app.post('/api/v1/saveImage', { bodyLimit: MOST_BYTES }, async (request) => {
    requireKey(request);
    return saveUpload(request.person, await readForm(request));
  });

  // The path contains the record id, the file id and the file name. "thumbnail" or "dcmimg" at its end asks for a
  // picture of the file instead of the file itself.
  app.get('/api/v1/imageFile/*', async (request, reply) => {
    // `visitor` is the signed-in patient, who must send their key, because they can open all documents of their family.
    // Other people need no key, because `request.person` contains only the records that a patient has shared with them.
    // If nothing is shared with them, reading `request.person` ends the request with 401.
    if (request.visitor) requireKey(request);
    const [, , , recordId, fileId, ...rest] = pathValues(request.raw.url!);
    const { visitor, person } = request;
    const { name, bytes } = await fileOf(visitor ? ownerOf(familyOf(visitor), recordId) : person, recordId, fileId);
    const wish = rest.length > 1 && rest.at(-1);
    if (wish !== 'thumbnail' && wish !== 'dcmimg') return sendFile(reply, name, bytes);
    const picture = wish === 'thumbnail' ? await smallPicture(bytes) : await shownPicture(bytes);
    if (!picture) throw new Refusal(404, 'There is no picture of this file.');
    return sendFile(reply, name, picture, 'image/jpeg');
  });

  // The file name in the path may contain "/", so the user id and the key are counted from the end.
  app.get('/api/v1/downloadFile/*', async (request, reply) => {
    const [, , , recordId, fileId, ...rest] = pathValues(request.raw.url!);
    const owner = ownerOf(openWithKey(world, request, rest.at(-2), rest.at(-1)), recordId);
    const { name, bytes } = await fileOf(owner, recordId, fileId);
    return sendFile(reply, name, bytes);
  });

  // HLS playlist of a video, and its segments. Videos can't be converted here, so every video plays the same film.
  app.get('/api/v1/videoClipFile/*', async (request, reply) => {
    const [, , , userId, recordId, key, part = 'clip.m3u8'] = pathValues(request.raw.url!);
    const people = openWithKey(world, request, userId, key);
    const record = collection(ownerOf(people, recordId), 'image').find(String(recordId))!;
    if (record.videoProcessing || !/^[\w-]+\.(m3u8|m4s|mp4)$/.test(String(part))) throw missing();
    const bytes = await readFile(new URL(String(part), clip)).catch(() => undefined);
    if (!bytes) throw missing();
    return reply.type(String(part).endsWith('.m3u8') ? 'application/vnd.apple.mpegurl' : 'video/mp4').send(bytes);
  });

  app.post<{ Params: { id: string } }>('/api/v1/checkImages/:id', (request) => {
    const shared = sharedRecords(world, request);
    const people = shared ? [shared] : familyOf(request.patient);
    return people.some((person) => collection(person, 'image').find(request.params.id));
  });
};
