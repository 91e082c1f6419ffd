import { scheduledDatesHelper } from '../../../localization';
import type { PatientProfile } from '../../../profile';
import type { Vital, VitalName } from '../model/vital';
import { shownValues, unitOf } from '../model/vitals';
import { historyOf } from './readings';
import { writeValues } from './value-text';

/** Latest value of a vital sign in the unit that is shown, with a small chart of the values before it. */
export interface Latest {
  name: VitalName;
  title: string;
  /** empty if it was never measured */
  value: string;
  unit: string;
  /** day of the reading, so that nobody mistakes an old reading for a new one */
  date: string;
  /** values of the small chart, the oldest first; blood pressure has two lines */
  lines: number[][];
  min: number;
  max: number;
}

/** `count`: maximum number of values in the small chart */
export function latestOf(vital: Vital, record: PatientProfile, count: number): Latest {
  const { margins, name, parts, title, units } = vital;
  const unit = unitOf(vital, record);
  const current = shownValues(vital, vital.current(record), record);
  // Each entry contains the value that a new reading has replaced. The first entry is left out, because the first
  // reading replaced nothing.
  const past = historyOf(vital, record)
    .slice(1)
    .slice(1 - count)
    .map((entry) => shownValues(vital, vital.replaced(entry), record));
  const known = [...past, current].filter((values) => values.every(Boolean)) as number[][];
  const margin = margins[unit];
  const value = writeValues(current, vital.decimals && 2);
  return {
    name,
    title,
    value,
    unit: units[unit],
    date: value && scheduledDatesHelper.formatLongDate(historyOf(vital, record).at(-1)?.dateChanged),
    lines: parts.map((_, part) => known.map((values) => values[part]!)),
    min: Math.round(Math.min(...known.flat()) - margin),
    max: Math.round(Math.max(...known.flat()) + margin),
  };
}
