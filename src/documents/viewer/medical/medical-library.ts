import { getConfiguration, imageLoader, metaData, RenderingEngine, init as startDrawing } from '@cornerstonejs/core';
import { prefetchPart10Instance, init as startDecoding } from '@cornerstonejs/dicom-image-loader';
import { FileUnreadable } from '../service-files';
import { startMeasuring } from './measuring';

/** Returns the imaging library's id for a file. The prefix selects the library's decoder. */
export const imageId = (fileId: string): string => `dicomweb:${fileId}`;

startDrawing({ ...getConfiguration(), isMobile: matchMedia('(pointer: coarse)').matches });
startDecoding({ maxWebWorkers: 2 });
startMeasuring();

/** Rendering engine of the whole page: all viewports share its graphics memory. */
export const engine = new RenderingEngine('viewer');

const decoded = new Map<string, Promise<void>>();

/** Returns whether the file has big-endian numbers, as old machines write them. Such files count as unreadable, because
 *  the library would draw only black pictures. */
const isOldWay = (bytes: ArrayBuffer): boolean =>
  new TextDecoder('latin1').decode(bytes.slice(0, 1000)).includes('1.2.840.10008.1.2.2\0');

let last: Promise<unknown> = Promise.resolve();
let lastError: unknown;

/** Decodes one file at a time: some errors of the library arrive as events of the page, which don't name the file. */
function load(fileId: string): ReturnType<typeof imageLoader.loadAndCacheImage> {
  const loading = last.then(async () => {
    const end = new AbortController();
    const { signal } = end;
    const thrown = new Promise<never>((_, reject) => {
      const take = (error: unknown) => {
        // Skips the browser's layout warnings, which have no `error`, and a late error of the previous file.
        if (error && error !== lastError) reject(error);
      };
      addEventListener('unhandledrejection', ({ reason }) => take(reason), { signal });
      addEventListener('error', ({ error }) => take(error), { signal });
    });
    return Promise.race([imageLoader.loadAndCacheImage(imageId(fileId)), thrown]).finally(() => end.abort());
  });
  last = loading.catch((error) => {
    lastError = error;
  });
  return loading;
}

async function decodeWhole(fileId: string, bytes: ArrayBuffer): Promise<void> {
  if (isOldWay(bytes)) throw new FileUnreadable();
  try {
    await prefetchPart10Instance(imageId(fileId), bytes);
    const { width, height, color, getPixelData } = await load(fileId);
    const points = getPixelData();
    // Checks the amount of data. If it is wrong, the library reports no error but draws a black picture or stripes.
    const isSound = color
      ? points.length === width * height * 3 && points.BYTES_PER_ELEMENT === 1
      : points.length >= width * height;
    if (isSound) return;
  } catch {
    // The library throws for kinds of files that it doesn't know. They are reported as unreadable below.
  }
  throw new FileUnreadable();
}

/** Downloads and decodes a file, and caches the result for the page's life. After a failed download, the next call
 *  tries again. */
export function decode(fileId: string, read: () => Promise<Blob>): Promise<void> {
  const known = decoded.get(fileId);
  if (known) return known;
  const decoding = (async () => decodeWhole(fileId, await (await read()).arrayBuffer()))();
  decoded.set(fileId, decoding);
  decoding.catch((error) => error instanceof FileUnreadable || decoded.delete(fileId));
  return decoding;
}

export const frameRateOf = (fileId: string): number | undefined =>
  (metaData.get('cineModule', imageId(fileId)) as { frameRate?: number } | undefined)?.frameRate || undefined;
