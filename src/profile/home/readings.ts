/*
 * Builds the tiles of vital signs from a patient's record. `readingsOf` fixes their order and
 * joins the results of `pressureOf` and `readingOf`, which return a list of one reading, or an
 * empty list that leaves no gap. Blood pressure has its own function because it consists of two
 * numbers.
 */
import { formatNumber, texts } from '../../localization';
import type { PatientProfile } from '../model/patient-profile';
import type { ReplacedBloodPressure, ReplacedValue } from '../model/vital-signs';
import { valueConverter } from '../rules/value-converter';

/** The latest value of a vital sign, as the person sees it, and how it came there. */
export interface Reading {
  key: string;
  label: string;
  value: string;
  unit: string;
  /** former values and this one, oldest first */
  trend: number[];
}

/** A line of more points than that says nothing on a small tile. */
const LONGEST_TREND = 14;

type Sign = 'weight' | 'pulseRate' | 'bloodGlucose' | 'bodyTemperature';

/**
 * Names the record's field with the former values of each sign.
 */
const histories = {
  weight: 'oldWeights',
  pulseRate: 'oldPulseRates',
  bloodGlucose: 'oldBloodGlucoses',
  bodyTemperature: 'oldBodyTemperatures',
} as const;

const unitOf: Record<Sign, (record: PatientProfile) => string> = {
  weight: ({ weightUnit }) => (weightUnit === 1 ? texts.weightKg : texts.weightLb),
  pulseRate: () => texts.beatsPerMin,
  bloodGlucose: ({ bloodGlucoseUnit }) => (bloodGlucoseUnit === 1 ? 'mmol/L' : 'mg/dL'),
  bodyTemperature: ({ temperatureUnit }) => `°${temperatureUnit === 1 ? texts.tempC : texts.tempF}`,
};

/**
 * Gaps are removed before the cut, so they take no places: of 20 former values and a current one,
 * the last 14 remain.
 */
const numbers = (values: (number | null | undefined)[]): number[] =>
  values.filter((value): value is number => typeof value === 'number').slice(-LONGEST_TREND);

function readingOf(record: PatientProfile, key: Sign): Reading[] {
  const current = record[key];
  // A value of 0 also counts as not measured.
  if (!current) return [];
  const shown = (value: number | null | undefined) => valueConverter.convertValue(key, value, record);
  // Former values are converted by the same record as the current one, so the whole trend is in
  // one unit.
  const former = (record[histories[key]] ?? []).map(({ oldValue }: ReplacedValue) => shown(oldValue));
  const trend = numbers([...former, shown(current)]);
  return [{ key, label: texts[key], value: formatNumber(shown(current)!), unit: unitOf[key](record), trend }];
}

function pressureOf({ bloodPressure, oldBloodPressures = [] }: PatientProfile): Reading[] {
  const { systolic, diastolic } = bloodPressure ?? {};
  // Half a measurement is not shown: both numbers are needed.
  if (!systolic || !diastolic) return [];
  const former = oldBloodPressures.map(({ oldSystolic }: ReplacedBloodPressure) => oldSystolic);
  const value = `${systolic}/${diastolic}`;
  // The trend follows the systolic number only, so 120/80 adds 120.
  return [
    { key: 'bloodPressure', label: texts.bloodPressure, value, unit: 'mmHg', trend: numbers([...former, systolic]) },
  ];
}

/** Only what was ever measured. */
export const readingsOf = (record: PatientProfile): Reading[] => [
  ...pressureOf(record),
  ...readingOf(record, 'pulseRate'),
  ...readingOf(record, 'weight'),
  ...readingOf(record, 'bloodGlucose'),
  ...readingOf(record, 'bodyTemperature'),
];
