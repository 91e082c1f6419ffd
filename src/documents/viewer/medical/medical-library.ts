import { getConfiguration, imageLoader, metaData, RenderingEngine, init as startDrawing } from '@cornerstonejs/core';
import { prefetchPart10Instance, init as startDecoding } from '@cornerstonejs/dicom-image-loader';
import { FileUnreadable } from '../service-files';
import { startMeasuring } from './measuring';

/** The library's id of a file. Its scheme names the decoder; the address stays with us. */
export const imageId = (fileId: string): string => `dicomweb:${fileId}`;

startDrawing({ ...getConfiguration(), isMobile: matchMedia('(pointer: coarse)').matches });
startDecoding({ maxWebWorkers: 2 });
startMeasuring();

/** One for the page: it shares the graphics memory among all viewports. */
export const engine = new RenderingEngine('viewer');

const decoded = new Map<string, Promise<void>>();

/** Old machines write the larger half of a number first. The library draws their pictures black. */
const isOldWay = (bytes: ArrayBuffer): boolean =>
  new TextDecoder('latin1').decode(bytes.slice(0, 1000)).includes('1.2.840.10008.1.2.2\0');

let last: Promise<unknown> = Promise.resolve();
let lastError: unknown;

/** Some errors the library throws beside its promise, which then stays open for ever. Only the page hears of them, and not
 *  whose they are: so one file is loaded at a time. */
function load(fileId: string): ReturnType<typeof imageLoader.loadAndCacheImage> {
  const loading = last.then(async () => {
    const end = new AbortController();
    const { signal } = end;
    const thrown = new Promise<never>((_, reject) => {
      const take = (error: unknown) => {
        // What its promise has told comes once more. Errors of the browser's layout have no value.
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
    // The library takes others as well, and draws them black or as bars.
    const isSound = color
      ? points.length === width * height * 3 && points.BYTES_PER_ELEMENT === 1
      : points.length >= width * height;
    if (isSound) return;
  } catch {
    // It doesn't know each kind of file.
  }
  throw new FileUnreadable();
}

/** Reads and decodes a file once for the page. One that couldn't be had can be asked for again. */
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
