import { config, shippedConfiguration } from '../../config';

/** Theme colours for the series of a chart, chosen to be easy to tell apart. */
const SERIES = [
  '--ion-color-primary',
  '--ion-color-warning',
  '--ion-color-success',
  '--ion-color-danger',
  '--color-quiet',
  '--color-star',
];

/** Returns the present value of a CSS colour, because drawings don't follow the theme by themselves. In high-contrast
 *  mode this is the user's own colour. */
export function colorNow(canvas: HTMLCanvasElement, paint: string): string {
  // The canvas contains no text, so its `color` is free for computing the value.
  canvas.style.color = paint;
  return getComputedStyle(canvas).color;
}

/** Returns the CSS colour of a series. The first one has the clinic's own colour, if it has set one. */
export function seriesPaint(place: number): string {
  const { color1 } = config.clientConfig.uiSettings;
  const isOfEdition = color1 !== shippedConfiguration.clientConfig.uiSettings.color1;
  if (place === 0 && isOfEdition && !matchMedia('(forced-colors: active)').matches) return color1;
  return `var(${SERIES[place % SERIES.length]!})`;
}
