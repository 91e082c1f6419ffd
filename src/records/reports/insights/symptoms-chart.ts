import { formatDate, scheduledDatesHelper, texts } from '../../../localization';
import type { Chart, ChartSeries } from '../../../widgets/charts/chart';
import type { Condition } from '../../model/condition';
import { type Observed, type TimePoint, timePoints } from './time-points';

const MAX_NAME = 70;

export const shortened = (name: string): string => (name.length > MAX_NAME ? `${name.slice(0, MAX_NAME)}...` : name);

/** How bad it was at each point; null before it began and after it ended. Of several changes that are one point the last
 *  counts: whoever has corrected a slip finds it corrected here, too. A corrected start may lie behind some changes. */
export function severitiesAt(points: readonly TimePoint[], entity: Observed): (number | null)[] {
  const { dateCompleted, dateCreated, oldSeverities = [], severity } = entity;
  const after = (change: number) => oldSeverities[change + 1]?.oldValue ?? severity;
  const end = dateCompleted ? Date.parse(dateCompleted) : Number.POSITIVE_INFINITY;
  const begin = Date.parse(dateCreated);
  const changes = new Map(oldSeverities.map(({ dateChanged }, place) => [Date.parse(dateChanged), place]));
  const before = oldSeverities.findLastIndex(({ dateChanged }) => Date.parse(dateChanged) <= begin);
  let current: number | null = null;
  return points.map(({ instants, time }) => {
    const change = instants.map((instant) => changes.get(instant)).findLast((place) => place !== undefined);
    if (instants.includes(begin)) current = after(Math.max(change ?? -1, before));
    else if (time < begin || time > end) current = null;
    else if (change !== undefined) current = after(change);
    return current;
  });
}

/** What it was called then. */
const nameAt = ({ name, oldNames = [] }: Observed, time: number): string =>
  oldNames.find(({ dateChanged }) => Date.parse(dateChanged) > time)?.oldValue ?? name;

const seriesName = ({ name, oldNames = [] }: Observed): string =>
  shortened(oldNames[0] ? `${oldNames[0].oldValue} - ${name}` : name);

interface Line extends ChartSeries {
  tips: string[];
}

/** Of two symptoms with one name the worse counts. */
function merge(one: Line, other: Line): Line {
  const isWorse = one.values.map((value, point) => (other.values[point] ?? 0) > (value ?? 0));
  const worse = <Value>(own: readonly Value[], others: readonly Value[]) =>
    own.map((value, point) => (isWorse[point] ? others[point]! : value));
  return { ...one, values: worse(one.values, other.values), tips: worse(one.tips, other.tips) };
}

/** How the severity of a condition and of its symptoms went, a point for each change. Nothing without symptoms. */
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
    // One line for each severity.
    scale: { min: 0, max: 6, step: 1, words: { 1: texts.severities[1]!, 5: texts.severities[5]! } },
  };
}
