import { readFile } from 'node:fs/promises';
import { collection } from '../entities/kinds';
import { typeOf } from '../http/content-types';
import { pathValues } from '../http/path-values';
import { Refusal } from '../http/refusal';
import { requireKey, requireSignIn } from '../http/visitor';
import type { Feature } from '.';

const portraits = new URL('../demo/files/', import.meta.url);

/** Faces, and the files of documents. */
export const pictures: Feature = (app) => {
  // A doctor's id and "-" and the number of the picture. Other ids have none: an empty reply says so.
  app.get<{ Params: { id: string } }>('/api/v1/avatar/:id', async (request, reply) => {
    requireSignIn(request);
    const [, doctorId] = /^([\da-f]{24})-\d+$/.exec(request.params.id) ?? [];
    if (!doctorId) return reply.send('');
    const picture = await readFile(new URL(`${doctorId}.jpg`, portraits)).catch(() => undefined);
    if (!picture) throw new Refusal(404, 'There is no such picture.');
    return reply.type('image/jpeg').send(picture);
  });

  // Followed by the file's name, which may hold "/", and perhaps by "thumbnail".
  app.get('/api/v1/imageFile/*', (request, reply) => {
    // Whoever came by the link of a share has no key.
    if (request.visitor) requireKey(request);
    const [, , , recordId, fileId, ...rest] = pathValues(request.raw.url!);
    const record = collection(request.person, 'image').find(String(recordId));
    const file = record && request.person.files.get(String(fileId));
    if (!file) throw new Refusal(404, 'There is no such file.');
    const isThumbnail = rest.length > 1 && rest.at(-1) === 'thumbnail';
    return reply.type(isThumbnail ? 'image/jpeg' : typeOf(String(rest.at(-1)))).send(file);
  });
};
