import {
  concatTransformationMatrix,
  PDFDocument,
  type PDFFont,
  type PDFPage,
  popGraphicsState,
  pushGraphicsState,
} from 'pdf-lib';
import { fontkit } from '../../model/read-font';
import type { PlacedBox } from '../boxes/placed-box';
import type { PdfFile } from '../file/pdf-file';
import { SupportFiles } from '../file/support-files';
import { drawPage } from './draw-page';
import { OriginalPages } from './original-pages';
import { smallFont } from './small-font';
import { writable, writeBoxes } from './write-boxes';

/** It has the letters of most languages of Europe, and is there for documents that bring no font. */
const FONT = 'LiberationSans-Regular.ttf';

async function embedFont(result: PDFDocument, letters: string): Promise<PDFFont> {
  const file = await new SupportFiles().fetch({ kind: 'standardFontDataUrl', filename: FONT });
  result.registerFontkit(fontkit as never);
  return result.embedFont(smallFont(file, letters));
}

/** Lays the original page onto another one. False for what this can't take over, so that it has to be drawn. */
async function layPage(file: PdfFile, originals: OriginalPages | undefined, index: number, page: PDFPage) {
  const { area, matrix } = await file.place(index);
  try {
    const content = originals?.draw(index, area, page);
    if (content)
      page.pushOperators(pushGraphicsState(), concatTransformationMatrix(...matrix), ...content, popGraphicsState());
    return Boolean(content);
  } catch {
    return false;
  }
}

/** A PDF, as data address, of the changed pages alone, each with its boxes: the original page with text and lines over
 *  it, or a picture where only that is sure to look the same. `pagesNumbers` count from 1, `data` is the document. */
export async function writeChangedPages(
  file: PdfFile,
  data: Uint8Array,
  pagesNumbers: number[],
  boxes: PlacedBox[],
): Promise<string> {
  const result = await PDFDocument.create();
  const originals = await OriginalPages.open(data, result).catch(() => undefined);
  const letters = writable(boxes.map(({ text }) => text).join(''));
  const font = letters.trim() ? await embedFont(result, letters) : undefined;
  const known = new Set(font?.getCharacterSet());
  const isKnown = ({ text }: PlacedBox) =>
    [...writable(text).trim()].every((letter) => known.has(letter.codePointAt(0)!));

  const sheet = await file.size(0);
  for (const number of pagesNumbers) {
    const index = number - 1;
    const size = await file.size(index);
    const own = boxes.filter((box) => box.page === index);
    const page = result.addPage([sheet.width, sheet.height]);
    // All sheets have the size of the first page.
    const scale = Math.min(sheet.width / size.width, sheet.height / size.height);
    const [x, y] = [(sheet.width - size.width * scale) / 2, (sheet.height - size.height * scale) / 2];
    page.pushOperators(pushGraphicsState(), concatTransformationMatrix(scale, 0, 0, scale, x, y));
    if (own.every(isKnown) && (await layPage(file, originals, index, page))) writeBoxes(page, size.height, own, font);
    else page.pushOperators(...(await drawPage(file, index, own, page)));
    page.pushOperators(popGraphicsState());
  }
  return result.saveAsBase64({ dataUri: true });
}
