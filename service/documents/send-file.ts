import { extname } from 'node:path';
import type { FastifyReply } from 'fastify';

const TYPES: Record<string, string> = {
  '.dcm': 'application/dicom',
  '.jpeg': 'image/jpeg',
  '.jpg': 'image/jpeg',
  '.mp4': 'video/mp4',
  '.pdf': 'application/pdf',
  '.png': 'image/png',
};

/** Sends what somebody has uploaded. It may be a page or a drawing with a script, whatever its name says: so it goes as a
 *  file to keep, and if a browser shows it all the same, it is nobody's page and may do nothing. */
export function sendFile(reply: FastifyReply, name: string, bytes: Buffer, type = typeOf(name)): FastifyReply {
  const fileName = encodeURIComponent(name.slice(name.lastIndexOf('/') + 1)).replace(/['()*]/g, '_');
  return reply
    .headers({
      'Content-Disposition': `attachment; filename*=UTF-8''${fileName}`,
      'Content-Security-Policy': "sandbox; default-src 'none'; frame-ancestors 'none'",
      'X-Content-Type-Options': 'nosniff',
    })
    .type(type)
    .send(bytes);
}

const typeOf = (name: string): string => TYPES[extname(name).toLowerCase()] ?? 'application/octet-stream';
