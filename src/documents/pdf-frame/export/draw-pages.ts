import {
  concatTransformationMatrix,
  degrees,
  drawObject,
  PDFDocument,
  popGraphicsState,
  pushGraphicsState,
} from '@cantoo/pdf-lib';
import { fill, texts } from '../../../localization';
import { fontFamily } from '../boxes/measure-text';
import type { PlacedBox } from '../boxes/placed-box';
import { linesOf, runsOver } from '../boxes/text-lines';
import type { PageSize, PdfFile, PlacedText } from '../file/pdf-file';
import { drawBox } from './draw-box';
import { embedPicture } from './embed-picture';
import { unseenText } from './unseen-text';

/** Scale of the drawn pages. Small print stays sharp, also on paper. */
const RESOLUTION = 3.5;

/** Draws a page with the content of its boxes, as the screen shows it. */
async function pictureOf(file: PdfFile, index: number, size: PageSize, boxes: PlacedBox[]): Promise<HTMLCanvasElement> {
  const canvas = document.createElement('canvas');
  await (await file.draw(index, RESOLUTION, canvas)).done;
  const context = canvas.getContext('2d')!;
  context.setTransform(canvas.width / size.width, 0, 0, canvas.height / size.height, 0, 0);
  for (const box of boxes) drawBox(context, box);
  return canvas;
}

/** Returns the text of the boxes for search and screen readers, because the new PDF shows it only as a picture. */
const textsOf = (boxes: PlacedBox[], page: PageSize): PlacedText[] =>
  boxes.flatMap((box) =>
    linesOf(box.viewBox ? { ...box, text: texts.viewerSignature } : box).flatMap(
      ({ text, size, width, left, middle }) =>
        text.trim()
          ? { text, width, matrix: [size, 0, 0, size, box.left + left, page.height - box.top - middle - size / 3] }
          : [],
    ),
  );

/** Resolves with a PDF that has these pages as pictures, because all PDF readers show pictures alike. */
export async function drawPages(file: PdfFile, pagesNumbers: number[], boxes: PlacedBox[]): Promise<string> {
  const result = await PDFDocument.create();
  const sheet = await file.size(0);
  // Boxes on pages that were never visible may need fonts that haven't loaded yet.
  await Promise.all(boxes.map(({ text }) => document.fonts.load(`16px ${fontFamily()}`, text)));
  for (const number of pagesNumbers) {
    const index = number - 1;
    const size = await file.size(index);
    const own = boxes.filter((box) => box.page === index);
    // Refuses text that runs over the page's edge, because it would be cut off in the new PDF.
    if (own.some((box) => runsOver(linesOf(box), { width: size.width - box.left, height: size.height - box.top })))
      throw fill(texts.viewerTextTooLong, { page: number });
    // Omits the page's searchable text if the PDF has layers, because screen readers would read hidden layers aloud.
    const words = (await file.hasLayers()) ? [] : await file.words(index);
    const canvas = await pictureOf(file, index, size, own);
    const page = result.addPage([sheet.width, sheet.height]);
    // Sets the crop box and the rotation. Otherwise the page would inherit those of the document into which it is
    // merged.
    page.setCropBox(0, 0, sheet.width, sheet.height);
    page.setRotation(degrees(0));
    const picture = page.node.newXObject('Page', await embedPicture(result, canvas));
    // Frees the canvas's memory, because phones have little.
    canvas.width = 0;
    // Fits the page onto its sheet. All sheets have the size of the first page.
    const scale = Math.min(sheet.width / size.width, sheet.height / size.height);
    const [x, y] = [(sheet.width - size.width * scale) / 2, (sheet.height - size.height * scale) / 2];
    page.pushOperators(
      pushGraphicsState(),
      concatTransformationMatrix(scale, 0, 0, scale, x, y),
      ...unseenText(page, [...words, ...textsOf(own, size)]),
      concatTransformationMatrix(size.width, 0, 0, size.height, 0, 0),
      drawObject(picture),
      popGraphicsState(),
    );
  }
  return result.saveAsBase64({ dataUri: true });
}
