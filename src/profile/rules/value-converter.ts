import { readNumber } from '../../shell/forms/read-number';
import { unitConverter } from '../../shell/helpers/unit-converter';
import { displayUnitOf } from '../display-units';
import type { PatientProfile } from '../model/patient-profile';
import type { Reading } from '../model/value-history';

const round = (value: number): number => Number(value.toFixed(2));
/** Reads a decimal number. Scripts of clinics may pass a text with a unit after the number. */
const decimal = (value: unknown): number => readNumber(String(value)) ?? Number.parseFloat(String(value));
const whole = (value: unknown): number | null => {
  const number = Math.trunc(decimal(value));
  return Number.isNaN(number) ? null : number;
};

/** Converts a value from the record's display unit to the stored one. */
type Reader = (value: unknown, record: PatientProfile) => unknown;

const wholeNumber: Reader = (value) => whole(value);
const inUnit =
  (unit: 'temperatureUnit' | 'bloodGlucoseUnit' | 'weightUnit', toStored: (value: number) => number): Reader =>
  (value, record) =>
    displayUnitOf(record, unit) === 1 ? toStored(decimal(value)) : decimal(value);

const readers: Record<Exclude<Reading, 'bloodPressure'> | 'birthYear' | 'height', Reader> = {
  // Scripts of clinics may pass these numbers as text.
  pulseRate: wholeNumber,
  respiratoryRate: wholeNumber,
  birthYear: wholeNumber,
  bodyTemperature: inUnit('temperatureUnit', unitConverter.celsiusToFahrenheit),
  bloodGlucose: inUnit('bloodGlucoseUnit', unitConverter.mmLToMgDl),
  weight: inUnit('weightUnit', unitConverter.kgToLb),
  // Only converted to a number, because callers have already converted the height to inches.
  height: decimal,
};

/** Converts between the units that people use and the stored ones: pounds, inches, degrees Fahrenheit and mg/dL. */
export const valueConverter = {
  ...unitConverter,
  metersToInches: (metres: number) => round(39.3701 * metres),
  getHeightInInches: (feet?: number | null, inches?: number | null) => 12 * (feet || 0) + (inches || 0),
  getBodyMassIndex: (weight: number, height: number) => round(weight / height ** 2),

  /** Converts a stored value to the record's display unit. Heights are always converted to metres. */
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

  /** Converts an entered value to the stored unit. An unreadable number becomes NaN, or null in whole-number fields. */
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
