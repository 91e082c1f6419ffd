import {
  concatTransformationMatrix,
  decodePDFRawStream,
  drawObject,
  mergeIntoTypedArray,
  ParseSpeeds,
  PDFArray,
  PDFDict,
  PDFDocument,
  PDFName,
  PDFNumber,
  PDFObjectCopier,
  type PDFOperator,
  type PDFPage,
  type PDFPageLeaf,
  PDFRawStream,
  PDFRef,
  PDFStream,
  popGraphicsState,
  pushGraphicsState,
} from 'pdf-lib';
import type { Matrix } from '../file/pdf-file';

const name = (text: string) => PDFName.of(text);
const numbersOf = (array: PDFArray) => array.asArray().map((_, index) => array.lookup(index, PDFNumber).asNumber());

function partsOf(page: PDFPageLeaf): PDFRawStream[] {
  const content = page.Contents();
  const parts = content instanceof PDFArray ? content.asArray().map((_, at) => content.lookup(at)) : [content];
  return parts.filter((part) => part instanceof PDFRawStream);
}

/** Signs of what lies on a page, but isn't seen there: of an unknown kind, hidden, only for printing. */
const UNSEEN = 1 | 2 | 32;

/** What lies on a page and has no picture of its own. Links and closed notes need none, nor does an empty field. */
function needsPicture(annotation: PDFDict): boolean {
  const kind = annotation.lookup(name('Subtype'));
  if (kind === name('Link') || kind === name('Popup')) return false;
  const parent = annotation.lookupMaybe(name('Parent'), PDFDict);
  return kind !== name('Widget') || Boolean(annotation.get(name('V')) ?? parent?.get(name('V')));
}

/** A picture may look different by the state of what it shows, such as a box with or without its cross. */
function pictureOf(annotation: PDFDict): PDFRef | undefined {
  const pictures = annotation.lookupMaybe(name('AP'), PDFDict);
  const normal = pictures?.lookup(name('N'));
  const states = normal instanceof PDFDict ? normal : undefined;
  const picture = states ? states.get(annotation.lookup(name('AS'), PDFName)) : pictures?.get(name('N'));
  return picture instanceof PDFRef ? picture : undefined;
}

/** Stretches a picture over its place. */
function placeOf(picture: PDFStream, [x1, y1, x2, y2]: number[]): Matrix {
  const [left, bottom, right, top] = numbersOf(picture.dict.lookup(name('BBox'), PDFArray)) as Matrix;
  const matrix = picture.dict.lookupMaybe(name('Matrix'), PDFArray);
  const [a, b, c, d, e, f] = (matrix ? numbersOf(matrix) : [1, 0, 0, 1, 0, 0]) as Matrix;
  const corners = [left, right].flatMap((x) => [bottom, top].map((y) => [a * x + c * y + e, b * x + d * y + f]));
  const [xs, ys] = [corners.map(([x]) => x!), corners.map(([, y]) => y!)];
  const [x, y] = [Math.min(...xs), Math.min(...ys)];
  const scaleX = Math.abs(x2! - x1!) / (Math.max(...xs) - x || 1);
  const scaleY = Math.abs(y2! - y1!) / (Math.max(...ys) - y || 1);
  return [scaleX, 0, 0, scaleY, Math.min(x1!, x2!) - x * scaleX, Math.min(y1!, y2!) - y * scaleY];
}

/** The pages of a document as they were written, to be laid onto pages of another one. */
export class OriginalPages {
  readonly #source: PDFDocument;
  readonly #target: PDFDocument;
  readonly #copier: PDFObjectCopier;

  private constructor(source: PDFDocument, target: PDFDocument) {
    this.#source = source;
    this.#target = target;
    this.#copier = PDFObjectCopier.for(source.context, target.context);
  }

  /** Rejects for documents that are protected or damaged, and for those with hidden layers, which would appear. */
  static async open(data: Uint8Array, target: PDFDocument): Promise<OriginalPages> {
    const source = await PDFDocument.load(data, {
      parseSpeed: ParseSpeeds.Fast,
      throwOnInvalidObject: true,
      updateMetadata: false,
    });
    const layers = source.catalog.lookupMaybe(name('OCProperties'), PDFDict)?.lookupMaybe(name('D'), PDFDict);
    const isHidden = layers?.lookupMaybe(name('OFF'), PDFArray)?.size() || layers?.get(name('BaseState'));
    if (isHidden) throw new Error('Some layers of the document are hidden.');
    return new OriginalPages(source, target);
  }

  /** What draws a page and all that lies on it, in the page's own measures. `area` is the part that is seen. Throws when
   *  something can't be taken over. */
  draw(index: number, area: number[], page: PDFPage): PDFOperator[] {
    const { node } = this.#source.getPage(index);
    const { context } = this.#target;
    const resources = node.Resources();
    const group = node.get(name('Group'));
    const content = context.flateStream(
      // A part may end in the middle of a line.
      mergeIntoTypedArray(...partsOf(node).flatMap((part) => [decodePDFRawStream(part).decode(), '\n'])),
      {
        Type: 'XObject',
        Subtype: 'Form',
        BBox: area,
        ...(resources && { Resources: this.#copier.copy(resources) }),
        ...(group && { Group: this.#copier.copy(group) }),
      },
    );
    return [
      drawObject(page.node.newXObject('Page', context.register(content))),
      ...this.#drawAnnotations(node.Annots(), page),
    ];
  }

  #drawAnnotations(annotations: PDFArray | undefined, page: PDFPage): PDFOperator[] {
    return (annotations?.asArray() ?? []).flatMap((_, index) => {
      const annotation = annotations!.lookup(index, PDFDict);
      if ((annotation.lookupMaybe(name('F'), PDFNumber)?.asNumber() ?? 0) & UNSEEN) return [];
      const picture = pictureOf(annotation);
      if (!picture) {
        if (needsPicture(annotation)) throw new Error('Something on the page has no picture.');
        return [];
      }
      const place = placeOf(
        this.#source.context.lookup(picture, PDFStream),
        numbersOf(annotation.lookup(name('Rect'), PDFArray)),
      );
      const copy = this.#copier.copy(picture);
      this.#target.context.lookup(copy, PDFStream).dict.set(name('Subtype'), name('Form'));
      return [
        pushGraphicsState(),
        concatTransformationMatrix(...place),
        drawObject(page.node.newXObject('Field', copy)),
        popGraphicsState(),
      ];
    });
  }
}
