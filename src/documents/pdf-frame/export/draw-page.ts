import {
  concatTransformationMatrix,
  drawObject,
  type PDFOperator,
  type PDFPage,
  popGraphicsState,
  pushGraphicsState,
} from 'pdf-lib';
import { texts } from '../../../localization';
import { givesTruePictures } from '../../../shell/helpers/true-pictures';
import { fontFamily, measureText } from '../boxes/measure-text';
import type { PlacedBox } from '../boxes/placed-box';
import { linesOf } from '../boxes/text-lines';
import type { PageSize, PdfFile, PlacedText } from '../file/pdf-file';
import { drawBox } from './draw-box';
import { embedPicture } from './embed-picture';
import { unseenText } from './unseen-text';

/** Small print stays sharp. */
const RESOLUTION = 3.5;

/** The page with what is in its boxes. */
async function pictureOf(file: PdfFile, index: number, size: PageSize, boxes: PlacedBox[]): Promise<HTMLCanvasElement> {
  const canvas = document.createElement('canvas');
  await (await file.draw(index, RESOLUTION, canvas)).done;
  const context = canvas.getContext('2d')!;
  context.setTransform(canvas.width / size.width, 0, 0, canvas.height / size.height, 0, 0);
  for (const box of boxes) drawBox(context, box);
  return canvas;
}

const textsOf = (boxes: PlacedBox[], page: PageSize): PlacedText[] =>
  boxes.flatMap((box) =>
    linesOf(box, measureText).flatMap(({ text, size, width, left, middle }) =>
      text.trim()
        ? { text, width, matrix: [size, 0, 0, size, box.left + left, page.height - box.top - middle - size / 3] }
        : [],
    ),
  );

/** Puts a picture of a page with its boxes onto another page, and its words unseen over it. */
export async function drawPage(
  file: PdfFile,
  index: number,
  boxes: PlacedBox[],
  page: PDFPage,
): Promise<PDFOperator[]> {
  if (!givesTruePictures()) throw texts.viewerFalsePictures;
  // Boxes on pages that were never in sight may have letters whose font isn't there yet.
  await Promise.all(boxes.map(({ text }) => document.fonts.load(`16px ${fontFamily()}`, text)));
  const size = await file.size(index);
  const canvas = await pictureOf(file, index, size, boxes);
  const picture = page.node.newXObject('Page', await embedPicture(page.doc, canvas));
  // Phones have little memory for pictures.
  canvas.width = 0;
  return [
    pushGraphicsState(),
    concatTransformationMatrix(size.width, 0, 0, size.height, 0, 0),
    drawObject(picture),
    popGraphicsState(),
    ...unseenText(page, [...(await file.words(index)), ...textsOf(boxes, size)]),
  ];
}
