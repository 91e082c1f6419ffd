import { readFile } from 'node:fs/promises';
import { Refusal } from '../http/refusal';
import { requireSignIn } from '../http/visitor';
import type { Feature } from '.';

const portraits = new URL('../demo/files/', import.meta.url);

/** Faces. */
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
};
