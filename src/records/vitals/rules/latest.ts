import { scheduledDatesHelper } from '../../../localization';
import type { PatientProfile } from '../../../profile';
import type { Vital, VitalName } from '../model/vital';
import { shownValues, unitOf } from '../model/vitals';
import { historyOf } from './readings';
import { writeValues } from './value-text';

/** The latest value of a vital sign, as the person sees it, and how it came there. */
export interface Latest {
  name: VitalName;
  title: string;
  /** Empty: never measured. */
  value: string;
  unit: string;
  /** the day that it is from, so that nobody takes an old one for how they are now */
  date: string;
  /** one line for each of its numbers, oldest first */
  lines: number[][];
  min: number;
  max: number;
}

/** `count`: how many values its lines have at most. */
export function latestOf(vital: Vital, record: PatientProfile, count: number): Latest {
  const { margins, name, parts, title, units } = vital;
  const unit = unitOf(vital, record);
  const current = shownValues(vital, vital.current(record), record);
  // The first entry is from before the first reading.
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
