import type { PdfElement, Stroke } from '../../model/pdf-boxes';
import type { PageSize } from '../file/pdf-file';
import { readStrokes } from '../signature/strokes';

/** A box on a page, in pixels of the page at its natural size. */
export interface PlacedBox {
  /** never used again, also when the box is gone */
  number: number;
  /** from 0 */
  page: number;
  type: PdfElement['type'];
  width: number;
  height: number;
  left: number;
  top: number;
  text: string;
  /** "0 0 width height" of the drawing; empty without one */
  viewBox: string;
  signature: Stroke[];
  /** Somebody has signed here before. */
  isDisabled: boolean;
}

const DEFAULT_SIZE = {
  text: { width: 200, height: 18 },
  signature: { width: 200, height: 100 },
};

export const SMALLEST_SIZE = {
  text: { width: 30, height: 10 },
  signature: { width: 40, height: 20 },
};

/** Blanks that somebody typed to keep a field open count as nothing. */
export const isFilled = ({ type, text, signature }: PlacedBox): boolean =>
  type === 'text' ? text.trim() !== '' : signature.length > 0;

/** Letters are as high as their box. */
export const fontSizeOf = (height: number): number => Math.round(0.9 * height);

const px = (value: unknown): number => Math.round(Number(value)) || 0;

/** What doctors and other devices have stored is checked before it is drawn. Nothing for a kind that is unknown here. */
export function boxOf(element: PdfElement, page: number, number: number): PlacedBox | undefined {
  if (element.type !== 'text' && element.type !== 'signature') return;
  const size = DEFAULT_SIZE[element.type];
  const viewBox = element.type === 'signature' && /^0 0 [\d.]+ [\d.]+$/.test(element.viewBox) ? element.viewBox : '';
  return {
    number,
    page,
    type: element.type,
    width: Math.max(0, px(element.width)) || size.width,
    height: Math.max(0, px(element.height)) || size.height,
    left: px(element.left),
    top: px(element.top),
    text: element.type === 'text' ? String(element.text ?? '') : '',
    viewBox,
    signature: element.type === 'signature' && viewBox ? readStrokes(element.signature) : [],
    isDisabled: false,
  };
}

/** Other programs let boxes hang over the page. They end where it does: moved in, they would cover the words beside them.
 *  Only where hardly anything would be left, they are moved. */
export function cutToPage(box: PlacedBox, page: PageSize): PlacedBox {
  const cut = (start: number, length: number, pageLength: number, smallest: number) => {
    const [end, least] = [px(pageLength), Math.min(length, smallest)];
    const from = Math.max(0, Math.min(start, end - least));
    return [from, Math.min(end, Math.max(start + length, from + least)) - from] as const;
  };
  const smallest = SMALLEST_SIZE[box.type];
  const [left, width] = cut(box.left, box.width, page.width, smallest.width);
  const [top, height] = cut(box.top, box.height, page.height, smallest.height);
  return { ...box, left, top, width, height };
}

export function elementOf({ type, width, height, left, top, text, viewBox, signature }: PlacedBox): PdfElement {
  const place = {
    width: Math.floor(width),
    height: Math.floor(height),
    left: Math.round(left),
    top: Math.round(top),
  };
  return type === 'text'
    ? { type, ...place, fontSize: fontSizeOf(height), text: text.trim() }
    : { type, ...place, viewBox, signature: signature.map((stroke) => stroke.map(([x, y]) => [x, y])) };
}
