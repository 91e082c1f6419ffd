import { formatNumber } from '../../localization';
import type { Chart } from './chart';

/** Returns the text of a point for the table and the tooltip. */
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

/** Returns the text of a point in the tooltip: the point's name, if it has one, and its value. */
export function tipOf(chart: Chart, place: number, point: number): string {
  const tip = chart.series[place]!.tips?.[point];
  const note = noteOf(chart, place, point);
  return tip ? `${tip}: ${note}` : note;
}
