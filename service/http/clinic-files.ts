import { readFile } from 'node:fs/promises';
import { join, resolve } from 'node:path';
import { fileURLToPath } from 'node:url';
import type { FastifyReply } from 'fastify';
import { CLINIC, PHONE } from '../../build/clinic-files';
import { typeOf } from './content-types';

const root = fileURLToPath(new URL('../../', import.meta.url));

/** A file of the clinic whose folder lies here, read anew each time: a reload of the page shows every change. Tests name
 *  another folder, or none. */
export async function clinicFile(name: string, isForPhone = false): Promise<Buffer | undefined> {
  const folder = process.env.CLINIC ?? CLINIC;
  const parts = name.split(/[\\/]/);
  // This keeps "..", too, from leading out of it.
  if (!folder || parts.some((part) => !part || part.startsWith('.'))) return;
  const places = isForPhone ? [join(folder, PHONE), folder] : [folder];
  for (const place of places) {
    const content = await readFile(resolve(root, place, ...parts)).catch(() => undefined);
    if (content) return content;
  }
}

/** Answers false when the clinic has no such file. */
export async function sendClinicFile(reply: FastifyReply, address: string, isForPhone = false): Promise<boolean> {
  // With live reload a script asks for a module that names the picture, and not for the picture.
  if (/[?&]import\b/.test(address)) return false;
  const name = decodeURIComponent(address.split('?', 1)[0]!);
  const content = await clinicFile(name, isForPhone);
  if (content) await reply.headers({ 'Cache-Control': 'no-cache', 'Content-Type': typeOf(name) }).send(content);
  return content !== undefined;
}
