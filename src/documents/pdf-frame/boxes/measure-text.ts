import { shallowRef } from 'vue';

/** As the theme writes it. */
export const fontFamily = (): string => getComputedStyle(document.body).fontFamily;

const SAMPLE = 100;
const newContext = () => document.createElement('canvas').getContext('2d')!;

/** Another one when letters have arrived: what the screen has measured before is measured anew. */
const context = shallowRef(newContext());
document.fonts.onloadingdone = () => {
  context.value = newContext();
};

/** Width of a text in letters of size 1. */
export const measureText = (text: string): number => {
  context.value.font = `${SAMPLE}px ${fontFamily()}`;
  return context.value.measureText(text).width / SAMPLE;
};
