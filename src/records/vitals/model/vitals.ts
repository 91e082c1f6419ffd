/*
 * Describes each vital sign as data: where its numbers are stored in a record, how they are
 * converted, and how they are labelled and scaled. Signs with one number start from `single`, and
 * `inUnits` is spread after it to replace `shown` where the user can choose between two units.
 * Callers read stored numbers with `current` or `replaced` and pass them through `shownValues`,
 * while `unitOf` gives the index of the matching entry in `units`.
 */
import { texts } from '../../../localization';
import { displayUnitOf, type HistoryField, type PatientProfile } from '../../../profile';
import { unitConverter } from '../../../shell/helpers/unit-converter';
import { bodyMassIndex } from '../rules/body-mass-index';
import type { UnitField, Values, Vital, VitalName } from './vital';

/**
 * Blood pressure is excluded because it has two numbers, and the body mass index because the
 * record has no field for it.
 */
type SingleName = Exclude<VitalName, 'bloodPressure' | 'bodyMassIndex'>;
type Scale = Pick<Vital, 'archiveType' | 'chartStep' | 'margins' | 'units'>;

const same = (value: number): number => value;

/**
 * `current` and `replaced` use the parameter `name`, not the finished object's `name`. The body
 * mass index, which copies `weight` and changes its name, therefore still reads the stored
 * weights.
 */
const single = (name: SingleName, history: HistoryField, scale: Scale): Vital => ({
  name,
  field: name,
  history,
  title: texts[name],
  parts: [texts[name]],
  decimals: 1,
  current: (record) => [record[name] ?? null],
  replaced: ({ oldValue }) => [oldValue ?? null],
  shown: same,
  ...scale,
});

/** Returns the fields that describe a vital sign with two units. Values are stored in the first unit. */
const inUnits = (unitField: UnitField, ...convert: NonNullable<Vital['convert']>) => ({
  unitField,
  convert,
  // Unit 1 is metric, so the second converter applies: a stored weight of 154 lb is shown as about
  // 70 kg. For unit 0 the stored number is already right.
  shown: (value: number, record: PatientProfile) =>
    displayUnitOf(record, unitField) === 1 ? convert[1](value) : value,
});

const perMinute = ['bpm', 'bpm'] as const;

/**
 * Stands apart from `vitals` because two entries there use it, and an object literal can't refer
 * to its own entries.
 */
const weight: Vital = {
  ...single('weight', 'oldWeights', {
    archiveType: 1,
    chartStep: 10,
    margins: [10, 5],
    units: [texts.weightLb, texts.weightKg],
  }),
  ...inUnits('weightUnit', unitConverter.kgToLb, unitConverter.lbToKg),
};

/** All vital signs that have a history, in the order in which the list shows them. */
export const vitals: Record<VitalName, Vital> = {
  bodyTemperature: {
    ...single('bodyTemperature', 'oldBodyTemperatures', {
      archiveType: 2,
      chartStep: 2,
      margins: [4, 2],
      units: [`°${texts.tempF}`, `°${texts.tempC}`],
    }),
    ...inUnits('temperatureUnit', unitConverter.celsiusToFahrenheit, unitConverter.fahrenheitToCelsius),
  },
  pulseRate: {
    ...single('pulseRate', 'oldPulseRates', { archiveType: 4, chartStep: 10, margins: [1, 1], units: perMinute }),
    decimals: 0,
  },
  bloodPressure: {
    name: 'bloodPressure',
    field: 'bloodPressure',
    history: 'oldBloodPressures',
    archiveType: 6,
    title: texts.bloodPressure,
    units: ['', ''],
    parts: [texts.systolic, texts.diastolic],
    chartStep: 10,
    margins: [5, 5],
    decimals: 0,
    // A record without a blood pressure gives two nulls, not an empty list, so the numbers still
    // line up with `parts`.
    current: ({ bloodPressure }) => pair(bloodPressure?.systolic, bloodPressure?.diastolic),
    replaced: ({ oldSystolic, oldDiastolic }) => pair(oldSystolic, oldDiastolic),
    shown: same,
  },
  bloodGlucose: {
    ...single('bloodGlucose', 'oldBloodGlucoses', {
      archiveType: 3,
      chartStep: 2,
      margins: [1, 3],
      units: ['mg/dL', texts.glucoseM],
    }),
    ...inUnits('bloodGlucoseUnit', unitConverter.mmLToMgDl, unitConverter.mgDlToMmL),
  },
  respiratoryRate: {
    ...single('respiratoryRate', 'oldRespiratoryRates', {
      archiveType: 5,
      chartStep: 10,
      margins: [1, 1],
      units: perMinute,
    }),
    decimals: 0,
  },
  weight,
  // The body mass index isn't stored, but calculated from the weights and the present height.
  bodyMassIndex: {
    ...weight,
    name: 'bodyMassIndex',
    title: texts.bodyMassIndex,
    parts: [texts.bodyMassIndex],
    unitField: undefined,
    units: ['', ''],
    chartStep: 5,
    margins: [1, 1],
    decimals: 2,
    shown: bodyMassIndex,
  },
};

/**
 * Drops decimals without rounding, and turns 0 or a missing number into null: `pair(120.7, 0)`
 * gives `[120, null]`.
 */
function pair(...values: (number | null | undefined)[]): Values {
  return values.map((value) => (value ? Math.trunc(value) : null));
}

/**
 * Vital signs without a `unitField` get 0.
 */
export const unitOf = ({ unitField }: Vital, record: PatientProfile): 0 | 1 =>
  unitField ? displayUnitOf(record, unitField) : 0;

/** Converts numbers to the unit that is shown. 0 becomes null, because it stands for an unknown number. */
export const shownValues = (vital: Vital, values: Values, record: PatientProfile): Values =>
  values.map((value) => (value ? vital.shown(value, record) || null : null));
