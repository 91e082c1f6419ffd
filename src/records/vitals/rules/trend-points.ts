import type { Values } from '../model/vital';
import type { Span } from './period';
import type { Reading } from './readings';

/** Maximum number of points in a chart. More would be unreadable on a phone. */
const MOST_POINTS = 12;

const dayOf = (time: number): string => new Date(time).toDateString();
const round = (value: number): number => Number(value.toFixed(2));

/** A value is valid until the next one, so the chart has points at the start and the end of the period as well. */
export function trendPoints(readings: Reading[], span: Span): Reading[] {
  const [start, end] = [span.start.getTime(), span.end.getTime()];
  const before = readings.findLast(({ time }) => time < start);
  const points = readingsIn(readings, span);
  if (before && (!points[0] || dayOf(points[0].time) !== dayOf(start)))
    points.unshift({ time: start, values: before.values });
  const last = points.at(-1);
  if (last && dayOf(last.time) !== dayOf(end)) points.push({ time: end, values: last.values });
  return thin(points.filter(({ values }) => values.some(Boolean)));
}

/** Returns the readings in a period. If there are none, returns the last one before it, which is still valid. */
export function measured(readings: Reading[], span: Span): Reading[] {
  const found = readingsIn(readings, span);
  const all = found.length ? found : readings.filter(({ time }) => time < span.start.getTime()).slice(-1);
  return all.filter(({ values }) => values.some(Boolean));
}

const readingsIn = (readings: Reading[], { start, end }: Span): Reading[] =>
  readings.filter(({ time }) => time >= start.getTime() && time <= end.getTime());

/** Merges pairs of neighbours from left to right, in several passes if needed, until at most `MOST_POINTS` are left. */
function thin(points: Reading[]): Reading[] {
  const thinned = [...points];
  for (let place = 0; thinned.length > MOST_POINTS; place++) {
    if (place >= thinned.length - 1) place = 0;
    thinned.splice(place, 2, between(thinned[place]!, thinned[place + 1]!));
  }
  return thinned;
}

const between = (one: Reading, other: Reading): Reading => ({
  time: (one.time + other.time) / 2,
  values: one.values.map((value, part) => average(value, other.values[part]!)),
});

const average = (one: Values[number], other: Values[number]) =>
  one && other ? round((one + other) / 2) : one || other;
