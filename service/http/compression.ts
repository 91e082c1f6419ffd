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

/** Size in bytes up to which the highest compression takes at most half a second. The largest library would take five
 *  seconds, and more on a busy machine. */
const LARGE = 300_000;

/** Returns the compression levels for a file that is compressed once and sent often. Only the first request waits for
 *  the compression. */
export const effortFor = ({ length }: Buffer): Effort => ({ br: length < LARGE ? 11 : 9, gzip: 9 });

const QUICK: Effort = { br: 4, gzip: 4 };
/** Smallest size in bytes that is compressed. Anything shorter fits into one network packet anyway. */
const WORTH_IT = 1400;

/** Returns the best compression that the browser accepts for a content type, or `undefined`. */
export function encodingFor({ headers }: FastifyRequest, type: string): Encoding | undefined {
  const accepted = headers['accept-encoding'] ?? '';
  return /^text|json|svg|wasm/.test(type)
    ? (['br', 'gzip'] as const).find((name) => accepted.includes(name))
    : undefined;
}

export const compress = (encoding: Encoding, body: string | Buffer, effort: Effort): Promise<Buffer> =>
  encoders[encoding](body, effort[encoding]);

/** Compresses the replies of the service, as a production web server does. */
export function compressAnswers(app: FastifyInstance): void {
  app.addHook('onSend', async (request, reply, payload) => {
    if (typeof payload !== 'string' || payload.length < WORTH_IT || reply.hasHeader('Content-Encoding')) return payload;
    const encoding = encodingFor(request, String(reply.getHeader('Content-Type')));
    if (!encoding) return payload;
    reply.headers({ 'Content-Encoding': encoding, Vary: 'Accept-Encoding' }).removeHeader('Content-Length');
    return compress(encoding, payload, QUICK);
  });
}
