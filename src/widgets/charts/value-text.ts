import { formatNumber } from '../../localization';
import type { Chart } from './chart';

/** What is said of a point: under the finger, and in the table. */
export function noteOf({ scale: { unit = '' }, series }: Chart, place: number, point: number): string {
  const { notes, values } = series[place]!;
  const value = values[point];
  if (value === null || value === undefined) return '';
  return notes?.[point] ?? `${formatNumber(value, 2)} ${unit}`.trim();
}
