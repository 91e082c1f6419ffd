import { createHash } from 'node:crypto';
import { existsSync, readdirSync, readFileSync, statSync } from 'node:fs';
import { join } from 'node:path';
import type { FastifyReply, FastifyRequest } from 'fastify';
import { compress, type Encoding, effortFor, encodingFor } from './compression';
import { typeOf } from './content-types';

interface BuiltFile {
  body: Buffer;
  type: string;
  tag: string;
  /** compressed content, made when it is first requested */
  compressed: Partial<Record<Encoding, Promise<Buffer>>>;
}

export class BuiltFiles {
  readonly #files = new Map<string, BuiltFile>();
  readonly #contents = new Map<string, Buffer>();

  constructor(
    folder: string,
    /** changes the content of a text file before it is sent */
    private readonly prepare = (text: string, _type: string) => text,
  ) {
    // Reads all files at the start, because the next build deletes them.
    for (const name of existsSync(folder) ? readdirSync(folder, { recursive: true }) : []) {
      const path = join(folder, String(name));
      if (statSync(path).isFile()) this.#contents.set(String(name).replaceAll('\\', '/'), readFileSync(path));
    }
  }

  /** Replies with a file of the build. Resolves with false if there is no such file. */
  async send(request: FastifyRequest, reply: FastifyReply, address: string): Promise<boolean> {
    const name = address.split('?', 1)[0]!;
    const file = this.#read(name);
    if (!file) return false;
    // File names in `assets/` contain a hash of the content, so browsers may cache these files forever.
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
      file.compressed[encoding] ??= compress(encoding, file.body, effortFor(file.body));
      reply.header('Content-Encoding', encoding);
    }
    await reply.send(encoding ? await file.compressed[encoding] : file.body);
    return true;
  }

  #read(name: string): BuiltFile | undefined {
    const known = this.#files.get(name);
    const content = this.#contents.get(name);
    if (known || !content) return known;
    const type = typeOf(name);
    const body = /^text/.test(type) ? Buffer.from(this.prepare(content.toString(), type)) : content;
    const tag = `"${createHash('sha1').update(body).digest('base64url')}"`;
    const file = { body, type, tag, compressed: {} };
    this.#files.set(name, file);
    return file;
  }
}
