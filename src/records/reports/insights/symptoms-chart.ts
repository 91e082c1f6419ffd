import { formatDate, scheduledDatesHelper, texts } from '../../../localization';
import type { Chart, ChartSeries } from '../../../widgets/charts/chart';
import type { Condition } from '../../model/condition';
import { type Observed, type TimePoint, timePoints } from './time-points';

const MAX_NAME = 70;

export const shortened = (name: string): string => (name.length > MAX_NAME ? `${name.slice(0, MAX_NAME)}...` : name);

/** Returns the severity at each point, or null before the start and after the end. */
export function severitiesAt(points: readonly TimePoint[], entity: Observed): (number | null)[] {
  const { dateCompleted, dateCreated, oldSeverities = [], severity } = entity;
  const after = (change: number) => oldSeverities[change + 1]?.oldValue ?? severity;
  const end = dateCompleted ? Date.parse(dateCompleted) : Number.POSITIVE_INFINITY;
  const begin = Date.parse(dateCreated);
  const changes = new Map(oldSeverities.map(({ dateChanged }, place) => [Date.parse(dateChanged), place]));
  // The patient can move the start of a symptom to a later date, so that some changes of its severity lie before the
  // start. The last of these changes then gives the severity at the start.
  const before = oldSeverities.findLastIndex(({ dateChanged }) => Date.parse(dateChanged) <= begin);
  let current: number | null = null;
  return points.map(({ instants, time }) => {
    // Of several changes at one point, the last one counts, because it may correct a mistake.
    const change = instants.map((instant) => changes.get(instant)).findLast((place) => place !== undefined);
    if (instants.includes(begin)) current = after(Math.max(change ?? -1, before));
    else if (time < begin || time > end) current = null;
    else if (change !== undefined) current = after(change);
    return current;
  });
}

/** Returns the name that a condition or symptom had at a certain time. */
const nameAt = ({ name, oldNames = [] }: Observed, time: number): string =>
  oldNames.find(({ dateChanged }) => Date.parse(dateChanged) > time)?.oldValue ?? name;

const seriesName = ({ name, oldNames = [] }: Observed): string =>
  shortened(oldNames[0] ? `${oldNames[0].oldValue} - ${name}` : name);

interface Line extends ChartSeries {
  tips: string[];
}

/** Merges the lines of two symptoms with the same name. At each point the worse severity counts. */
function merge(one: Line, other: Line): Line {
  const isWorse = one.values.map((value, point) => (other.values[point] ?? 0) > (value ?? 0));
  const worse = <Value>(own: readonly Value[], others: readonly Value[]) =>
    own.map((value, point) => (isWorse[point] ? others[point]! : value));
  return { ...one, values: worse(one.values, other.values), tips: worse(one.tips, other.tips) };
}

/** Returns a chart with the severity of a condition and its symptoms, with a point for each change. Returns undefined
 *  without symptoms. */
export function symptomsChart(condition: Condition): Chart | undefined {
  const { symptoms = [] } = condition;
  if (!symptoms.length) return;
  const points = timePoints([condition, ...symptoms]);
  const lines = new Map<string, Line>();
  for (const symptom of symptoms) {
    const name = seriesName(symptom);
    const values = severitiesAt(points, symptom);
    const line = { name, values, tips: points.map(({ time }) => nameAt(symptom, time)) };
    const known = lines.get(name);
    lines.set(name, known ? merge(known, line) : line);
  }
  const area = { name: `[${texts.conditionSectionTitle}]`, kind: 'area' as const, color: '--color-line' };
  const series = [{ ...area, values: severitiesAt(points, condition) }, ...lines.values()];
  return {
    name: texts.symptoms,
    labels: points.map(({ time }) => formatDate(new Date(time), scheduledDatesHelper.FORMAT1)),
    series: series.map((entry) => ({ ...entry, notes: entry.values.map((value) => texts.severities[value ?? 0]!) })),
    period: { start: new Date(points[0]!.time), end: new Date(points.at(-1)!.time) },
    // Severities go from 1 to 5. The scale has one more step below and above them.
    scale: { min: 0, max: 6, step: 1, words: { 1: texts.severities[1]!, 5: texts.severities[5]! } },
  };
}
