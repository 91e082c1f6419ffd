import { config, shippedConfiguration } from '../../config';

/** Of several series, as far apart as the theme has them. */
const SERIES = [
  '--ion-color-primary',
  '--ion-color-warning',
  '--ion-color-success',
  '--ion-color-danger',
  '--color-quiet',
  '--color-star',
];

/** A colour of CSS as it is now: drawings don't follow the theme by themselves, and in high contrast it is the user's. */
export function colorNow(canvas: HTMLCanvasElement, paint: string): string {
  // Nothing is ever written in it, so its own colour is free for this.
  canvas.style.color = paint;
  return getComputedStyle(canvas).color;
}

/** The colour of a series, as CSS has it. */
export function seriesPaint(place: number): string {
  const { color1 } = config.clientConfig.uiSettings;
  const isOfEdition = color1 !== shippedConfiguration.clientConfig.uiSettings.color1;
  if (place === 0 && isOfEdition && !matchMedia('(forced-colors: active)').matches) return color1;
  return `var(${SERIES[place % SERIES.length]!})`;
}
