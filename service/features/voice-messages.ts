import type { FastifyReply } from 'fastify';
import { pathValues } from '../http/path-values';
import { readForm } from '../http/read-form';
import { Refusal } from '../http/refusal';
import { requireKey } from '../http/visitor';
import { areKeysOfOnePair } from '../keys';
import { saveVoice, voiceFile } from '../messages/voice';
import type { Feature } from '.';

/** Limit for a recording in bytes. Two minutes take about 2 MB. */
const MOST_BYTES = 10 * 1024 ** 2;

/** Sends the requested byte range. Audio players ask for ranges, and some play nothing without them. */
function sendPart(reply: FastifyReply, bytes: Buffer, range = ''): FastifyReply {
  reply.type('audio/mpeg').header('Accept-Ranges', 'bytes');
  const [, from, to] = /^bytes=(\d*)-(\d*)$/.exec(range) ?? [];
  if (!from && !to) return reply.send(bytes);
  const start = from ? Number(from) : Math.max(bytes.length - Number(to), 0);
  const end = from && to ? Math.min(Number(to), bytes.length - 1) : bytes.length - 1;
  if (start > end) return reply.code(416).header('Content-Range', `bytes */${bytes.length}`).send();
  return reply
    .code(206)
    .header('Content-Range', `bytes ${start}-${end}/${bytes.length}`)
    .send(bytes.subarray(start, end + 1));
}

export const voiceMessages: Feature = (app, world) => {
  app.post('/api/v1/saveAudio', { bodyLimit: MOST_BYTES }, async (request) => {
    requireKey(request);
    const { fields, files } = await readForm(request);
    const [recording] = files;
    const seconds = Number(fields.duration);
    if (!recording?.bytes.length || !(seconds >= 0)) throw new Refusal(400);
    return saveVoice(request.patient, recording.bytes, seconds);
  });

  // Audio players send no headers of the application, so the path contains the private key.
  app.get('/api/v1/audioFile/*', async (request, reply) => {
    const [, , , userId, recordId, fileId, key] = pathValues(request.raw.url!);
    const patient = world.patients.get(String(userId));
    const isAllowed = patient && areKeysOfOnePair(String(key), patient.publicKey ?? '');
    const bytes = isAllowed && (await voiceFile(patient, recordId, fileId));
    if (!bytes) throw new Refusal(404, 'There is no such file.');
    return sendPart(reply, bytes, request.headers.range);
  });
};
