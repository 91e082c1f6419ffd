import { formatNumber } from '../../localization';
import type { Chart } from './chart';

/** What is said of a point in the table, and under the finger. */
export function noteOf(
  { scale: { unit = '' }, series }: Pick<Chart, 'scale' | 'series'>,
  place: number,
  point: number,
): string {
  const { notes, values } = series[place]!;
  const value = values[point];
  if (value === null || value === undefined) return '';
  return notes?.[point] ?? `${formatNumber(value, 2)}${unit === '%' ? '' : ' '}${unit}`.trim();
}

/** Under the finger several series may stand below each other. */
export function tipOf(chart: Chart, place: number, point: number): string {
  const tip = chart.series[place]!.tips?.[point];
  const note = noteOf(chart, place, point);
  return tip ? `${tip}: ${note}` : note;
}
