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

async function decodeWhole(fileId: string, bytes: ArrayBuffer): Promise<void> {
  try {
    await prefetchPart10Instance(imageId(fileId), bytes);
    const { width, height, color, getPixelData } = await imageLoader.loadAndCacheImage(imageId(fileId));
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

/** Reads and decodes a file once for the page. One that failed can be asked for again. */
export function decode(fileId: string, read: () => Promise<Blob>): Promise<void> {
  const known = decoded.get(fileId);
  if (known) return known;
  const decoding = (async () => decodeWhole(fileId, await (await read()).arrayBuffer()))();
  decoded.set(fileId, decoding);
  decoding.catch(() => decoded.delete(fileId));
  return decoding;
}

export const frameRateOf = (fileId: string): number | undefined =>
  (metaData.get('cineModule', imageId(fileId)) as { frameRate?: number } | undefined)?.frameRate || undefined;
