import type { Stroke } from '../../model/pdf-boxes';

/** colour of signatures and of text that the user enters, like ink */
export const INK = '#10245c';

const isPoint = (value: unknown): value is [number, number] =>
  Array.isArray(value) && value.length === 2 && value.every(Number.isFinite);

/** Returns the valid strokes of stored data. */
export const readStrokes = (value: unknown): Stroke[] =>
  Array.isArray(value)
    ? value.filter((stroke): stroke is Stroke => Array.isArray(stroke) && stroke.length > 0 && stroke.every(isPoint))
    : [];

export function sizeOf(viewBox: string): { width: number; height: number } {
  const [, , width = 0, height = 0] = viewBox.split(' ').map(Number);
  return { width, height };
}
