import type { Measure } from './fit-text';

/** As the theme writes it. */
export const fontFamily = (): string => getComputedStyle(document.body).fontFamily;

const SAMPLE = 100;
let context: CanvasRenderingContext2D | undefined;

export const measureText: Measure = (text) => {
  context ??= document.createElement('canvas').getContext('2d')!;
  context.font = `${SAMPLE}px ${fontFamily()}`;
  return context.measureText(text).width / SAMPLE;
};
