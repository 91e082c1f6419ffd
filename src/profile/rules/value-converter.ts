import { readNumber } from '../../shell/forms/read-number';
import { unitConverter } from '../../shell/helpers/unit-converter';
import { displayUnitOf } from '../display-units';
import type { PatientProfile } from '../model/patient-profile';
import type { Reading } from '../model/value-history';

const round = (value: number): number => Number(value.toFixed(2));
/** Scripts of editions hand over what was typed, and a unit may follow it. */
const decimal = (value: unknown): number => readNumber(String(value)) ?? Number.parseFloat(String(value));
const whole = (value: unknown): number | null => {
  const number = Math.trunc(decimal(value));
  return Number.isNaN(number) ? null : number;
};

/** What somebody entered in the record's display unit, as it is stored. */
type Reader = (value: unknown, record: PatientProfile) => unknown;

const wholeNumber: Reader = (value) => whole(value);
const inUnit =
  (unit: 'temperatureUnit' | 'bloodGlucoseUnit' | 'weightUnit', toStored: (value: number) => number): Reader =>
  (value, record) =>
    displayUnitOf(record, unit) === 1 ? toStored(decimal(value)) : decimal(value);

/** All that is measured has one: a script of an edition may enter it as text. */
const readers: Record<Exclude<Reading, 'bloodPressure'> | 'birthYear' | 'height', Reader> = {
  pulseRate: wholeNumber,
  respiratoryRate: wholeNumber,
  birthYear: wholeNumber,
  bodyTemperature: inUnit('temperatureUnit', unitConverter.celsiusToFahrenheit),
  bloodGlucose: inUnit('bloodGlucoseUnit', unitConverter.mmLToMgDl),
  weight: inUnit('weightUnit', unitConverter.kgToLb),
  // Callers have made inches of it.
  height: decimal,
};

/** Between what people type or see and what is stored: pounds, inches, degrees Fahrenheit and mg/dL. */
export const valueConverter = {
  ...unitConverter,
  metersToInches: (metres: number) => round(39.3701 * metres),
  getHeightInInches: (feet?: number | null, inches?: number | null) => 12 * (feet || 0) + (inches || 0),
  getBodyMassIndex: (weight: number, height: number) => round(weight / height ** 2),

  /** A stored value in the record's display unit. Heights come in metres, whatever the unit. */
  convertValue(key: string, value: number | null | undefined, record: PatientProfile) {
    if (!value) return value;
    if (key === 'height') return unitConverter.inchesToMeters(value);
    if (key === 'weight' && displayUnitOf(record, 'weightUnit') === 1) return unitConverter.lbToKg(value);
    if (key === 'bodyTemperature' && displayUnitOf(record, 'temperatureUnit') === 1)
      return unitConverter.fahrenheitToCelsius(value);
    if (key === 'bloodGlucose' && displayUnitOf(record, 'bloodGlucoseUnit') === 1)
      return unitConverter.mgDlToMmL(value);
    return value;
  },

  /** The value of a record that holds it as entered. What can't be read is not a number, or null. */
  getValue(key: string, record: PatientProfile): unknown {
    if (key.startsWith('bloodPressure.')) {
      const { systolic, diastolic } = record.bloodPressure ?? {};
      return { systolic: whole(systolic), diastolic: whole(diastolic) };
    }
    const field = key === 'heightFt' || key === 'heightIn' ? 'height' : key;
    const value = record[field as keyof PatientProfile];
    return field in readers ? readers[field as keyof typeof readers](value, record) : value;
  },
};
