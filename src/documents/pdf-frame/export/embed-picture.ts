import type { PDFDocument, PDFRef } from '@cantoo/pdf-lib';

/** Size in bytes above which a page is stored as JPEG. Photos and scans would be many times larger as PNG. */
const LARGEST_PNG = 1_000_000;

const RGB = 2;
const HEADER = 8;

const pictureOf = (canvas: HTMLCanvasElement, type: string) =>
  new Promise<ArrayBuffer>((resolve, reject) =>
    canvas.toBlob(
      (blob) => (blob ? resolve(blob.arrayBuffer()) : reject(new Error('The page is too large to draw.'))),
      type,
      0.9,
    ),
  );

/** Returns the compressed pixels of a PNG. PDF has the same compression, so they don't have to be compressed again. */
function pixelsOf(png: ArrayBuffer): Uint8Array {
  const view = new DataView(png);
  const parts: Uint8Array[] = [];
  for (let at = HEADER; at < png.byteLength; ) {
    const length = view.getUint32(at);
    // "IDAT", the type of the parts with pixels
    if (view.getUint32(at + 4) === 0x49444154) parts.push(new Uint8Array(png, at + 8, length));
    at += length + 12;
  }
  const pixels = new Uint8Array(parts.reduce((sum, { length }) => sum + length, 0));
  let end = 0;
  for (const part of parts) {
    pixels.set(part, end);
    end += part.length;
  }
  return pixels;
}

/** Adds an opaque picture to the document: as PNG, or as JPEG if the PNG would be larger than `LARGEST_PNG`. */
export async function embedPicture(document: PDFDocument, canvas: HTMLCanvasElement): Promise<PDFRef> {
  const png = await pictureOf(canvas, 'image/png');
  if (png.byteLength > LARGEST_PNG) return (await document.embedJpg(await pictureOf(canvas, 'image/jpeg'))).ref;
  // Some browsers write a fourth value (alpha) for each pixel. `embedPng` removes it.
  if (new Uint8Array(png)[HEADER + 17] !== RGB) return (await document.embedPng(png)).ref;
  const { width, height } = canvas;
  const facts = {
    Type: 'XObject',
    Subtype: 'Image',
    Width: width,
    Height: height,
    ColorSpace: 'DeviceRGB',
    BitsPerComponent: 8,
    Filter: 'FlateDecode',
    DecodeParms: { Predictor: 15, Colors: 3, BitsPerComponent: 8, Columns: width },
  };
  const { context } = document;
  return context.register(context.stream(pixelsOf(png), facts));
}
