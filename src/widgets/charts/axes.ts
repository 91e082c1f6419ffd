import type { ChartOptions } from 'chart.js';
import { formatNumber } from '../../localization';
import type { Chart, ChartScale } from './chart';
import { periodEnds } from './period-ends';

type Axis = NonNullable<ChartOptions<'line' | 'bar'>['scales']>[string];
type ColorOf = (name: string) => string;

/** Few enough to fit, and never turned: to find that out takes a third of the drawing. */
const allFit = { autoSkip: false, maxRotation: 0 };
const showing = (values: number[]) => (axis: { ticks: { value: number }[] }) => {
  axis.ticks = values.map((value) => ({ value }));
};

/** Time says where it begins and ends; names stand below their points. */
export function acrossAxis({ hasNoLabels, period }: Chart, colorOf: ColorOf): Axis {
  const common = { grid: { display: false }, border: { display: false } };
  const color = colorOf('--color-quiet');
  if (!period)
    return { ...common, type: 'category', offset: true, ticks: { color, display: !hasNoLabels, maxRotation: 0 } };
  const [min, max] = [period.start.getTime(), period.end.getTime()];
  const [first, last] = periodEnds(period);
  return {
    ...common,
    type: 'linear',
    min,
    max,
    ticks: { ...allFit, color, align: 'inner', callback: (value) => (value === min ? first : last) },
    afterBuildTicks: showing([min, max]),
  };
}

export function valueAxis({ hasNoNumbers, max, min, step, unit }: ChartScale, colorOf: ColorOf): Axis {
  const lines = Array.from({ length: Math.floor((max - min) / step) + 1 }, (_, line) => min + line * step);
  return {
    type: 'linear',
    min,
    max,
    border: { display: false },
    grid: { color: colorOf('--color-line'), drawTicks: false },
    ticks: {
      ...allFit,
      display: !hasNoNumbers,
      color: colorOf('--color-quiet'),
      padding: 8,
      callback: (value) => formatNumber(Number(value)) + (unit === '%' ? unit : ''),
    },
    afterBuildTicks: showing(lines),
  };
}
