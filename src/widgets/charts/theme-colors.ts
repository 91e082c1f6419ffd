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

/** Returns the value of a CSS colour such as `var(--color-line)`, because a canvas can't resolve CSS variables. */
export function colorNow(canvas: HTMLCanvasElement, paint: string): string {
  // The browser computes the value when the colour is set on an element. The canvas can be used for this, because it
  // contains no text.
  canvas.style.color = paint;
  return getComputedStyle(canvas).color;
}

/** Returns the CSS colour of a series. If the clinic has set a colour of its own, the first series has that colour,
 *  except in high-contrast mode. */
export function seriesPaint(place: number): string {
  const { color1 } = config.clientConfig.uiSettings;
  const isOfEdition = color1 !== shippedConfiguration.clientConfig.uiSettings.color1;
  if (place === 0 && isOfEdition && !matchMedia('(forced-colors: active)').matches) return color1;
  return `var(${SERIES[place % SERIES.length]!})`;
}
