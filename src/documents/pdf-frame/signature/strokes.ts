import type { Stroke } from '../../model/pdf-boxes';

/** of signatures and entries, as from a pen */
export const INK = '#10245c';

const tenth = (value: number): number => Math.round(value * 10) / 10;

const isPoint = (value: unknown): value is [number, number] =>
  Array.isArray(value) && value.length === 2 && value.every(Number.isFinite);

/** Lines as stored, without what isn't one. */
export const readStrokes = (value: unknown): Stroke[] =>
  Array.isArray(value)
    ? value.filter((stroke): stroke is Stroke => Array.isArray(stroke) && stroke.length > 0 && stroke.every(isPoint))
    : [];

export function sizeOf(viewBox: string): { width: number; height: number } {
  const [, , width = 0, height = 0] = viewBox.split(' ').map(Number);
  return { width, height };
}

/** Fits a drawing into another size, in the middle and with its proportions. */
export function fit(strokes: Stroke[], from: { width: number; height: number }, to: { width: number; height: number }) {
  const scale = Math.min(to.width / from.width, to.height / from.height);
  const left = (to.width - from.width * scale) / 2;
  const top = (to.height - from.height * scale) / 2;
  return strokes.map((stroke) =>
    stroke.map(([x, y]): [number, number] => [tenth(left + x * scale), tenth(top + y * scale)]),
  );
}
