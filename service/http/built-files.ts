import { createHash } from 'node:crypto';
import { readFile, stat } from 'node:fs/promises';
import { join } from 'node:path';
import type { FastifyReply, FastifyRequest } from 'fastify';
import { compress, type Encoding, encodingFor, HARDEST } from './compression';
import { typeOf } from './content-types';

interface BuiltFile {
  body: Buffer;
  type: string;
  tag: string;
  modified: number;
  /** compressed once, at the first request that takes it */
  compressed: Partial<Record<Encoding, Promise<Buffer>>>;
}

/** The files of the build, compressed and cached as a site's front server does it: measured sizes are real ones. */
export class BuiltFiles {
  private readonly files = new Map<string, BuiltFile>();
  private readonly folder: string;

  constructor(
    folder: string,
    /** what the site makes of a text before it sends it */
    private readonly prepare = (text: string, _type: string) => text,
  ) {
    this.folder = join(folder, '/');
  }

  /** Answers false when there is no such file. */
  async send(request: FastifyRequest, reply: FastifyReply, address: string): Promise<boolean> {
    const name = address.split('?', 1)[0]!;
    const file = await this.read(name);
    if (!file) return false;
    // Names of assets hold a sum of their content.
    const isForever = name.startsWith('assets/');
    reply.headers({
      'Cache-Control': isForever ? 'public, max-age=31536000, immutable' : 'no-cache',
      'Content-Type': file.type,
      ETag: file.tag,
      Vary: 'Accept-Encoding',
    });
    if (request.headers['if-none-match'] === file.tag) {
      await reply.code(304).send();
      return true;
    }
    const encoding = encodingFor(request, file.type);
    if (encoding) {
      file.compressed[encoding] ??= compress(encoding, file.body, HARDEST);
      reply.header('Content-Encoding', encoding);
    }
    await reply.send(encoding ? await file.compressed[encoding] : file.body);
    return true;
  }

  private async read(name: string): Promise<BuiltFile | undefined> {
    const path = join(this.folder, name);
    // join() has resolved every "..": what leaves the folder is nobody's business.
    if (!path.startsWith(this.folder)) return;
    const facts = await stat(path).catch(() => undefined);
    if (!facts?.isFile()) return;
    const known = this.files.get(name);
    if (known?.modified === facts.mtimeMs) return known;
    const type = typeOf(name);
    const isText = /^text/.test(type);
    const body = isText ? Buffer.from(this.prepare(await readFile(path, 'utf8'), type)) : await readFile(path);
    const tag = `"${createHash('sha1').update(body).digest('base64url')}"`;
    const file = { body, type, tag, modified: facts.mtimeMs, compressed: {} };
    this.files.set(name, file);
    return file;
  }
}
