import { shallowRef } from 'vue';

/** Returns the page's font family, which the theme sets. */
export const fontFamily = (): string => getComputedStyle(document.body).fontFamily;

const SAMPLE = 100;
const newContext = () => document.createElement('canvas').getContext('2d')!;

/** Canvas for measuring text. After a font has loaded, a new canvas replaces this one, so that Vue measures all text on
 *  the screen again. */
const context = shallowRef(newContext());
document.fonts.onloadingdone = () => {
  context.value = newContext();
};

/** Returns the width of a text at font size 1. */
export const measureText = (text: string): number => {
  context.value.font = `${SAMPLE}px ${fontFamily()}`;
  return context.value.measureText(text).width / SAMPLE;
};
