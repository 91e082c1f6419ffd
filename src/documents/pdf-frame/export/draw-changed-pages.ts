import { PDFDocument, type PDFImage } from 'pdf-lib';
import { fontFamily } from '../boxes/measure-text';
import type { PlacedBox } from '../boxes/placed-box';
import type { PdfFile } from '../file/pdf-file';
import { drawBox } from './draw-box';

/** Small print stays sharp. */
const RESOLUTION = 3.5;

/** Photos and scans would grow to many times their size as PNG. */
const LARGEST_PNG = 1_000_000;

const pictureOf = (canvas: HTMLCanvasElement, type: string) =>
  new Promise<Blob>((resolve, reject) =>
    canvas.toBlob((blob) => (blob ? resolve(blob) : reject(new Error('The page is too large to draw.'))), type, 0.9),
  );

async function embed(document: PDFDocument, canvas: HTMLCanvasElement): Promise<PDFImage> {
  const png = await pictureOf(canvas, 'image/png');
  if (png.size <= LARGEST_PNG) return document.embedPng(await png.arrayBuffer());
  return document.embedJpg(await (await pictureOf(canvas, 'image/jpeg')).arrayBuffer());
}

/** A PDF, as data address, of the changed pages alone, each a picture with its boxes. `pagesNumbers` count from 1. */
export async function drawChangedPages(file: PdfFile, pagesNumbers: number[], boxes: PlacedBox[]): Promise<string> {
  const result = await PDFDocument.create();
  const { width, height } = await file.size(0);
  // Boxes on pages that were never in sight may have letters whose font isn't there yet.
  await Promise.all(boxes.map(({ text }) => document.fonts.load(`16px ${fontFamily()}`, text)));
  for (const number of pagesNumbers) {
    const canvas = document.createElement('canvas');
    await (await file.draw(number - 1, RESOLUTION, canvas)).done;
    const size = await file.size(number - 1);
    const context = canvas.getContext('2d')!;
    context.setTransform(canvas.width / size.width, 0, 0, canvas.height / size.height, 0, 0);
    for (const box of boxes) if (box.page === number - 1) drawBox(context, box);
    // All sheets have the size of the first page.
    const scale = Math.min(width / size.width, height / size.height);
    const place = { width: size.width * scale, height: size.height * scale };
    result.addPage([width, height]).drawImage(await embed(result, canvas), {
      ...place,
      x: (width - place.width) / 2,
      y: (height - place.height) / 2,
    });
    canvas.width = 0;
  }
  return result.saveAsBase64({ dataUri: true });
}
