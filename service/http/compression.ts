import { promisify } from 'node:util';
import { brotliCompress, constants, gzip } from 'node:zlib';
import type { FastifyInstance, FastifyRequest } from 'fastify';

type Encoder = (body: string | Buffer, effort: number) => Promise<Buffer>;

const encoders = {
  br: (body, effort) => promisify(brotliCompress)(body, { params: { [constants.BROTLI_PARAM_QUALITY]: effort } }),
  gzip: (body, effort) => promisify(gzip)(body, { level: effort }),
} satisfies Record<string, Encoder>;
export type Encoding = keyof typeof encoders;

type Effort = Record<Encoding, number>;

/** Bytes of which the hardest way takes half a second. Of the library for medical pictures it took five, and a quarter of a
 *  minute on a busy machine. */
const LARGE = 300_000;

/** For what is compressed once and sent often. Whoever asks first waits for it. */
export const effortFor = ({ length }: Buffer): Effort => ({ br: length < LARGE ? 11 : 9, gzip: 9 });

const QUICK: Effort = { br: 4, gzip: 4 };
/** Less fits into one packet anyway. */
const WORTH_IT = 1400;

/** How the browser may get a body of this type compressed, if it can. */
export function encodingFor({ headers }: FastifyRequest, type: string): Encoding | undefined {
  const accepted = headers['accept-encoding'] ?? '';
  return /^text|json|svg|wasm/.test(type)
    ? (['br', 'gzip'] as const).find((name) => accepted.includes(name))
    : undefined;
}

export const compress = (encoding: Encoding, body: string | Buffer, effort: Effort): Promise<Buffer> =>
  encoders[encoding](body, effort[encoding]);

/** Compresses what the service answers, as a site's front server does. */
export function compressAnswers(app: FastifyInstance): void {
  app.addHook('onSend', async (request, reply, payload) => {
    if (typeof payload !== 'string' || payload.length < WORTH_IT || reply.hasHeader('Content-Encoding')) return payload;
    const encoding = encodingFor(request, String(reply.getHeader('Content-Type')));
    if (!encoding) return payload;
    reply.headers({ 'Content-Encoding': encoding, Vary: 'Accept-Encoding' }).removeHeader('Content-Length');
    return compress(encoding, payload, QUICK);
  });
}
