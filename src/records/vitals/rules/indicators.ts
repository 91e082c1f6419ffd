import { texts } from '../../../localization';
import type { PatientProfile } from '../../../profile';
import { serviceNow } from '../../../shell/requests/service-clock';
import { consts } from '../consts';
import type { Values, Vital } from '../model/vital';
import { shownValues, unitOf } from '../model/vitals';
import { daysOf, type Period } from './period';
import type { Change } from './readings';
import { withUnit, writeValues } from './value-text';

export interface Indicator {
  /** id of the element with the text */
  id: string;
  label: string;
  text: string;
}

const DAY = consts.HOURS_IN_DAY * consts.MINUTES_IN_HOUR * consts.SECONDS_IN_MINUTE * consts.MS_IN_SECOND;

/** Returns the changes in `period`: those of the last 24 hours, or of the last 7, 30 or 365 days. */
const within = (changes: Change[], period: Period): Change[] => {
  const oldest = serviceNow() - (daysOf[period] || 1) * DAY;
  return changes.filter(({ time }) => time > oldest);
};

const isKnown = (values: Values): boolean => values.every(Boolean);

function averageOf(readings: Values[]): Values {
  const [first = []] = readings;
  return first.map((_, part) => readings.reduce((sum, values) => sum + values[part]!, 0) / readings.length);
}

/** Returns the latest value, and the average, the lowest and the highest value of a period. */
export function indicatorsOf(vital: Vital, record: PatientProfile, changes: Change[], period: Period): Indicator[] {
  const replaced = within(changes, period).map(({ before }) => before);
  const last = shownValues(vital, vital.current(record), record);
  const known = replaced.length ? [...replaced, last].filter(isKnown) : [];
  // A vital sign with one number shows its lowest and highest value from the first reading on. The first reading is
  // also in `changes`, with an unknown value `before` it, so `replaced` isn't empty then. Blood pressure, the only
  // vital sign with two `parts`, shows them only once there are two readings, so that a known value has been replaced.
  const hasLimits = vital.parts.length === 1 || replaced.some(isKnown);
  // Blood pressures are compared by their systolic value only. If several have the same value, the earliest is shown.
  const ordered = hasLimits ? [...known].sort((one, other) => one[0]! - other[0]!) : [];
  const highest = ordered.find(([value]) => value === ordered.at(-1)![0]);
  const { decimals, units } = vital;
  const write = (values: Values = []) =>
    values.length && isKnown(values)
      ? withUnit(writeValues(values, decimals, decimals), units[unitOf(vital, record)])
      : '–';
  return [
    { id: 'lastReading', label: texts.lastUpper, text: write(last) },
    { id: 'avgReading', label: texts.averageUpper, text: write(averageOf(known)) },
    { id: 'minReading', label: texts.minUpper, text: write(ordered[0]) },
    { id: 'maxReading', label: texts.maxUpper, text: write(highest) },
  ];
}
