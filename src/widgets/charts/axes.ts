import type { ChartOptions } from 'chart.js';
import { formatNumber } from '../../localization';
import type { Chart, ChartScale } from './chart';
import { periodEnds } from './period-ends';

type Axis = NonNullable<ChartOptions<'line' | 'bar'>['scales']>[string];
type ColorOf = (name: string) => string;

/** Options that keep the drawing library from skipping or turning labels. The few labels always fit, and checking this
 *  would take a third of the drawing time. */
const allFit = { autoSkip: false, maxRotation: 0 };
const showing = (values: number[]) => (axis: { ticks: { value: number }[] }) => {
  axis.ticks = [...new Set(values)].map((value) => ({ value }));
};

/** Returns the horizontal axis. If the chart covers a period, the axis has labels only at its two ends. Otherwise each
 *  point has its label below it. */
export function acrossAxis({ labels, period }: Chart, colorOf: ColorOf): Axis {
  const common = { grid: { display: false }, border: { display: false } };
  const color = colorOf('--color-quiet');
  const evenly = { ...common, type: 'category', offset: true } as const;
  if (!period) return { ...evenly, ticks: { color, maxRotation: 0 } };
  const [min, max] = period.times ? [period.start.getTime(), period.end.getTime()] : [0, labels.length - 1];
  const [first, last] = periodEnds(period);
  return {
    ...(period.times ? { ...common, type: 'linear', min, max } : evenly),
    ticks: {
      ...allFit,
      color,
      align: min === max ? 'center' : 'inner',
      callback: (value) => (value === min ? first : last),
    },
    afterBuildTicks: showing([min, max]),
  };
}

export function valueAxis({ max, min, step, unit, words }: ChartScale, colorOf: ColorOf): Axis {
  const lines = Array.from({ length: Math.floor((max - min) / step) + 1 }, (_, line) => min + line * step);
  return {
    type: 'linear',
    min,
    max,
    border: { display: false },
    grid: { color: colorOf('--color-line'), drawTicks: false },
    ticks: {
      ...allFit,
      color: colorOf('--color-quiet'),
      padding: 8,
      // Each word gets a line of its own, because narrow labels leave more width for the chart.
      callback: (value) =>
        words ? (words[Number(value)]?.split(' ') ?? '') : formatNumber(Number(value)) + (unit === '%' ? unit : ''),
    },
    afterBuildTicks: showing(lines),
  };
}
