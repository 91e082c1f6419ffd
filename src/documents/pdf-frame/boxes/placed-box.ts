import type { PdfElement, Stroke } from '../../model/pdf-boxes';
import type { PageSize } from '../file/pdf-file';
import { readStrokes } from '../signature/strokes';

/** Box on a page, in pixels of the page at 100 % zoom. */
export interface PlacedBox {
  /** unique number, not used again after the box is removed */
  number: number;
  /** index of the page */
  page: number;
  type: PdfElement['type'];
  width: number;
  height: number;
  left: number;
  top: number;
  text: string;
  /** "0 0 width height" of the signature's drawing; empty without a signature */
  viewBox: string;
  signature: Stroke[];
  /** true if the user can't change the signature in this box */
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

/** Returns whether a box has content. Blanks alone are no content. */
export const isFilled = ({ type, text, signature }: PlacedBox): boolean =>
  type === 'text' ? text.trim() !== '' : signature.length > 0;

/** Returns the font size at which one line of text fills a box of this height. */
export const fontSizeOf = (height: number): number => Math.round(0.9 * height);

const px = (value: unknown): number => Math.round(Number(value)) || 0;

/** Returns the box for a stored element, or nothing for an unknown kind. Doctors and other devices store elements as
 *  well, so all values are checked. */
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

/** Cuts off the part of a box that extends beyond the page's edge. */
export function cutToPage(box: PlacedBox, page: PageSize): PlacedBox {
  const cut = (start: number, length: number, pageLength: number, smallest: number) => {
    const [end, least] = [px(pageLength), Math.min(length, smallest)];
    // Moves a box only if it would become too small, because a moved box could cover text.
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
