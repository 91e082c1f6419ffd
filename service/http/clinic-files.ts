import { readFile } from 'node:fs/promises';
import { join, resolve } from 'node:path';
import { fileURLToPath } from 'node:url';
import type { FastifyReply } from 'fastify';
import { CLINIC, PHONE } from '../../build/clinic-files';
import { typeOf } from './content-types';

const root = fileURLToPath(new URL('../../', import.meta.url));

/** Resolves with a file from the clinic's folder. */
export async function clinicFile(name: string, isForPhone = false): Promise<Buffer | undefined> {
  // Tests set the environment variable to another folder, or to an empty text for none.
  const folder = process.env.CLINIC ?? CLINIC;
  const parts = name.split(/[\\/]/);
  // Refuses hidden files, and with them "..", which would lead out of the folder.
  if (!folder || parts.some((part) => !part || part.startsWith('.'))) return;
  const places = isForPhone ? [join(folder, PHONE), folder] : [folder];
  for (const place of places) {
    // Not cached, so that a reload of the page shows every change.
    const content = await readFile(resolve(root, place, ...parts)).catch(() => undefined);
    if (content) return content;
  }
}

/** Replies with a file from the clinic's folder. Resolves with false if there is no such file. */
export async function sendClinicFile(reply: FastifyReply, address: string, isForPhone = false): Promise<boolean> {
  // With live reload, an address such as "icon.svg?import" doesn't ask for the picture itself, but for a JavaScript
  // module that exports the picture's address. The development server creates this module, so this function leaves the
  // request to it.
  if (/[?&]import\b/.test(address)) return false;
  const name = decodeURIComponent(address.split('?', 1)[0]!);
  const content = await clinicFile(name, isForPhone);
  if (content) await reply.headers({ 'Cache-Control': 'no-cache', 'Content-Type': typeOf(name) }).send(content);
  return content !== undefined;
}
