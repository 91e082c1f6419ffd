import { readFile } from 'node:fs/promises';
import { Refusal } from '../http/refusal';
import { requireSignIn } from '../http/visitor';
import type { Feature } from '.';

const demo = new URL('../demo/', import.meta.url);

/** Returns the portrait of a doctor: a large one for doctors whom the demo patient knows, a small one for all
 *  others. */
export async function portraitOf(id: string): Promise<{ type: string; bytes: Buffer }> {
  const large = await readFile(new URL(`files/${id}.jpg`, demo)).catch(() => undefined);
  if (large) return { type: 'image/jpeg', bytes: large };
  return { type: 'image/webp', bytes: await readFile(new URL(`faces/${id}.webp`, demo)) };
}

export const pictures: Feature = (app) => {
  // The id consists of a doctor's id, "-" and the picture's number. For other ids there is no picture, so the reply is
  // empty.
  app.get<{ Params: { id: string } }>('/api/v1/avatar/:id', async (request, reply) => {
    requireSignIn(request);
    const [, doctorId] = /^([\da-f]{24})-\d+$/.exec(request.params.id) ?? [];
    if (!doctorId) return reply.send('');
    const picture = await portraitOf(doctorId).catch(() => undefined);
    if (!picture) throw new Refusal(404, 'There is no such picture.');
    return reply.type(picture.type).send(picture.bytes);
  });
};
