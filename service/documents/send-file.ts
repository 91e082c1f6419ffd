/*
 * Replies with a file as a download under its bare name; the content type is the caller's or
 * follows from the extension.
 */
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

/** Sends an uploaded file. The headers keep browsers from running a script that the file may contain. */
export function sendFile(reply: FastifyReply, name: string, bytes: Buffer, type = typeOf(name)): FastifyReply {
  // `encodeURIComponent` leaves ' ( ) and * as they are, but an apostrophe separates the parts of
  // `filename*`: "a/Knee (1).png" becomes "Knee%20_1_.png".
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
