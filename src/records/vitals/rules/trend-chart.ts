/*
 * Turns readings into the data of a chart: lines, labels, notes and a scale. The drawn lines use
 * points that were extended to the edges of the period and thinned, while the table uses the
 * measured readings. Both go through `seriesOf`, so their texts have the same form.
 */
import { formatDate, scheduledDatesHelper } from '../../../localization';
import type { PatientProfile } from '../../../profile';
import type { Chart, ChartScale } from '../../../widgets/charts/chart';
import type { Vital } from '../model/vital';
import { unitOf } from '../model/vitals';
import type { Span } from './period';
import type { Reading } from './readings';
import { measured, trendPoints } from './trend-points';
import { withUnit, writeValues } from './value-text';

/** Returns the chart of a vital sign in a period, or undefined if there is no reading in the period or before it. */
export function trendChart(vital: Vital, record: PatientProfile, readings: Reading[], period: Span): Chart | undefined {
  const points = trendPoints(readings, period);
  // Also protects `scaleOf`, where the minimum of an empty list would be Infinity.
  if (!points.length) return undefined;
  const unit = vital.units[unitOf(vital, record)];
  return {
    name: vital.title,
    ...seriesOf(vital, unit, points),
    period: { ...period, times: points.map(({ time }) => time) },
    scale: scaleOf(points, vital.chartStep),
    // A getter, because converting thousands of readings to text takes long, and few people open the table.
    get table() {
      return seriesOf(vital, unit, measured(readings, period));
    },
  };
}

/**
 * Makes one line for each part of a reading, so blood pressure gets two. A missing number stays
 * `null` to keep values and labels at the same index.
 */
function seriesOf({ decimals, parts }: Vital, unit: string, points: Reading[]): Pick<Chart, 'labels' | 'series'> {
  const valuesOf = (part: number) => points.map(({ values }) => values[part] ?? null);
  const series = parts.map((name, part) => ({
    name,
    isPaired: part > 0,
    values: valuesOf(part),
    notes: valuesOf(part).map((value) => withUnit(writeValues([value], decimals && 2), unit)),
  }));
  return { labels: labelsOf(points), series };
}

function labelsOf(points: Reading[]): string[] {
  const { FORMAT1, FORMAT2, formatTime } = scheduledDatesHelper;
  const years = new Set(points.map(({ time }) => new Date(time).getFullYear()));
  const days = points.map(({ time }) => formatDate(new Date(time), years.size > 1 ? FORMAT1 : FORMAT2));
  // Comparing with the direct neighbours is enough while the points are in order of time.
  return points.map(({ time }, index) => {
    const day = days[index]!;
    return day === days[index - 1] || day === days[index + 1] ? `${day} ${formatTime(new Date(time))}` : day;
  });
}

/**
 * Leaves about one step of room on both sides, but never goes below 0. Values from 150 to 160 with
 * a step of 10 give 140 to 170, and a step of 15 puts one mark in the middle.
 */
function scaleOf(points: Reading[], step: number): ChartScale {
  const numbers = points.flatMap(({ values }) => values.filter((value) => value !== null));
  const min = Math.max(0, Math.round((Math.min(...numbers) - step) / step) * step);
  const max = Math.round((Math.max(...numbers) + step) / step) * step;
  return { min, max, step: Math.round((max - min) / 2) };
}
