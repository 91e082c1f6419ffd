/*
 * Finds the content type for a file name by its extension.
 */
import { extname } from 'node:path';

/**
 * Other modules test these texts: `BuiltFiles` prepares only types that start with "text", and
 * `encodingFor` decides by them what to compress.
 */
const TYPES: Record<string, string> = {
  '.css': 'text/css; charset=utf-8',
  '.html': 'text/html; charset=utf-8',
  '.ico': 'image/x-icon',
  '.jpg': 'image/jpeg',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.mjs': 'text/javascript; charset=utf-8',
  '.mp3': 'audio/mpeg',
  '.pdf': 'application/pdf',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.txt': 'text/plain; charset=utf-8',
  '.wasm': 'application/wasm',
  '.webp': 'image/webp',
  '.woff2': 'font/woff2',
};

/**
 * Only the last extension counts, in any case: "Scan.JPG" gives `image/jpeg`. A name without an
 * extension, or with one not listed, gets the general type for bytes.
 */
export const typeOf = (name: string): string => TYPES[extname(name).toLowerCase()] ?? 'application/octet-stream';
