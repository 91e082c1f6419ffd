/*
 * Compares pixels to show that PDF content survives being rewritten. The first test draws a page,
 * has `OriginalPages` put it into a new document and draws that one as well, for plain, turned,
 * cropped and form pages. The second writes the same text with a whole font and with the result of
 * `smallFont`. Both rely on `draw`, which renders a PDF's first page with pdf.js.
 */
import '../file/older-browsers';
import { readFileSync } from 'node:fs';
import {
  concatTransformationMatrix,
  degrees,
  PDFDocument,
  type PDFPage,
  popGraphicsState,
  pushGraphicsState,
  rgb,
} from 'pdf-lib';
import { getDocument, Util } from 'pdfjs-dist/legacy/build/pdf.mjs';
import { expect, test } from 'vitest';
import { fontkit } from '../../model/read-font';
import type { Matrix } from '../file/pdf-file';
import { OriginalPages } from './original-pages';
import { smallFont } from './small-font';

interface Canvases {
  create(width: number, height: number): { canvas: HTMLCanvasElement; context: CanvasRenderingContext2D };
}

/** All pixels of the first page as the reader draws it. */
async function draw(data: Uint8Array) {
  // Passes a copy, because pdf.js may take over the buffer it gets, and the first test still needs
  // `data` for `OriginalPages.open`.
  const document = await getDocument({ data: data.slice(), verbosity: 0 }).promise;
  const page = await document.getPage(1);
  const viewport = page.getViewport({ scale: 1 });
  const { canvas, context } = (document.canvasFactory as Canvases).create(viewport.width, viewport.height);
  await page.render({ canvas, viewport }).promise;
  return { page, viewport, pixels: context.getImageData(0, 0, canvas.width, canvas.height).data };
}

test.each<[string, (page: PDFPage, document: PDFDocument) => void]>([
  ['as it stands', () => {}],
  ['turned', (page) => page.setRotation(degrees(90))],
  ['cut', (page) => page.setCropBox(30, 60, 200, 300)],
  ['cut and turned', (page) => [page.setCropBox(30, 60, 200, 300), page.setRotation(degrees(270))]],
  [
    'with fields that are filled in',
    (page, document) => {
      const form = document.getForm();
      const name = form.createTextField('name');
      name.setText('Ann');
      name.addToPage(page, { x: 50, y: 200, rotate: degrees(90) });
      for (const [index, answer] of ['yes', 'no'].entries()) {
        const box = form.createCheckBox(answer);
        box.addToPage(page, { x: 50 + 80 * index, y: 100 });
        // Leaves "yes" empty and ticks "no", so that both states of a check box are compared.
        if (index) box.check();
      }
    },
  ],
])('a page %s looks the same in another document', async (_, change) => {
  const source = await PDFDocument.create();
  const written = source.addPage([300, 400]);
  written.drawRectangle({ x: 40, y: 70, width: 150, height: 250, borderColor: rgb(1, 0, 0), borderWidth: 3 });
  written.drawText('Consent', { x: 60, y: 300 });
  change(written, source);
  const data = await source.save();
  const original = await draw(data);

  const target = await PDFDocument.create();
  const { width, height, transform } = original.viewport;
  // The new page has the size of the page as seen, not as stored: 300 by 400 turned by 90 degrees
  // becomes 400 by 300.
  const page = target.addPage([width, height]);
  const originals = await OriginalPages.open(data, target);
  page.pushOperators(
    pushGraphicsState(),
    concatTransformationMatrix(...(Util.transform([1, 0, 0, -1, 0, height], transform) as Matrix)),
    ...originals.draw(0, original.page.view, page),
    popGraphicsState(),
  );
  const [before, after] = [original.pixels, (await draw(await target.save())).pixels];
  // Makes sure that something was drawn, because two blank pages would also pass the comparison
  // below. Counts colour values, not pixels.
  expect(before.filter((value) => value < 200).length).toBeGreaterThan(1000);
  // Tolerates differences of up to 30 per colour value, such as slightly different smoothing at
  // edges.
  expect(after.filter((value, at) => Math.abs(value - before[at]!) > 30).length).toBe(0);
});

test('a font with a few letters only writes them as before', async () => {
  const font = new Uint8Array(readFileSync('node_modules/pdfjs-dist/standard_fonts/LiberationSans-Regular.ttf'));
  const text = 'Żółć Ünï Мария Йенсен №5';
  const pictureWith = async (file: Uint8Array) => {
    const document = await PDFDocument.create();
    // pdf-lib can embed a font from a file's bytes only after a fontkit is registered.
    document.registerFontkit(fontkit as never);
    document.addPage([400, 60]).drawText(text, { x: 10, y: 20, font: await document.embedFont(file) });
    const data = await document.save();
    return { size: data.length, pixels: (await draw(data)).pixels };
  };
  const [whole, small] = [await pictureWith(font), await pictureWith(smallFont(font, text))];
  expect(small.pixels.filter((value) => value < 100).length).toBeGreaterThan(1000);
  // Here the pixels must be identical, with no tolerance, because only the font file differs
  // between the two documents.
  expect(small.pixels).toEqual(whole.pixels);
  expect(small.size).toBeLessThan(whole.size / 2);
});
