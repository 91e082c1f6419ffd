import { type HealthNews, plugins } from './plugins';

/** Kinds of measurements, named as on iOS. */
export type HealthType = `HKQuantityTypeIdentifier${
  | 'Height'
  | 'HeartRate'
  | 'BodyTemperature'
  | 'BloodPressureSystolic'
  | 'BloodPressureDiastolic'
  | 'RespiratoryRate'
  | 'BodyMass'
  | 'BloodGlucose'}`;

export interface HealthAmount {
  type: HealthType;
  unit: string;
  amount: number;
}

/** Adapter of the phone's own collection of health data. */
export interface HealthStore {
  /** Resolves with false in a browser, and on phones without such a collection. */
  isAvailable(): Promise<boolean>;
  /** Asks the user for access to health data. Resolves even if the user refuses, because the phone doesn't tell the
   *  application about a refusal. */
  requestAccess(types: HealthType[]): Promise<void>;
  /** Calls `onValue` with the latest value each time an application on the phone has saved one. `date`: time of the
   *  measurement, if the phone gives it. */
  watch(type: HealthType, unit: string, onValue: (value: number, date?: Date) => void): void;
  save(amount: HealthAmount, date: Date): Promise<void>;
  /** Saves the two values of blood pressure as one measurement. */
  savePressure(systolic: HealthAmount, diastolic: HealthAmount, date: Date): Promise<void>;
}

const plugin = () => plugins.plugins?.healthkit;
const seconds = (date: Date): number => Math.round(date.getTime() / 1000);

/** Returns the time of a measurement. Phones give it as a date, as seconds or milliseconds since 1970, or as a text,
 *  whose time zone may lack its colon. */
function dateOf({ endDate, startDate }: HealthNews): Date | undefined {
  const told = endDate ?? startDate ?? '';
  const text = (value: string) => value.replace(' ', 'T').replace(/ ?([+-]\d\d):?(\d\d)$/, '$1:$2');
  const date = new Date(typeof told === 'string' ? text(told) : Number(told) < 1e11 ? Number(told) * 1000 : told);
  return Number.isNaN(date.getTime()) ? undefined : date;
}

export const healthStore: HealthStore = {
  isAvailable: () =>
    new Promise((resolve) => {
      const store = plugin();
      if (store) store.available(resolve, () => resolve(false));
      else resolve(false);
    }),

  requestAccess: (types) =>
    new Promise((resolve, reject) =>
      plugin()!.requestAuthorization({ readTypes: types, writeTypes: types }, () => resolve(), reject),
    ),

  // Errors are ignored. Without the user's permission, `onValue` is simply never called.
  watch(type, unit, onValue) {
    const take = (sample?: HealthNews) =>
      sample?.quantity !== undefined && onValue(Number(sample.quantity), dateOf(sample));
    plugin()!.monitorSampleType({ sampleType: type, unit }, take, () => {});
  },

  save: ({ amount, type, unit }, date) =>
    new Promise((resolve, reject) => {
      const store = plugin()!;
      const measure = { requestReadPermission: false, unit, amount, date };
      if (type === 'HKQuantityTypeIdentifierBodyMass') store.saveWeight(measure, () => resolve(), reject);
      else if (type === 'HKQuantityTypeIdentifierHeight') store.saveHeight(measure, () => resolve(), reject);
      else {
        const sample = { startDate: date, endDate: date, sampleType: type, unit, amount };
        store.saveQuantitySample(sample, () => resolve(), reject);
      }
    }),

  savePressure: (systolic, diastolic, date) =>
    new Promise((resolve, reject) => {
      const samples = [systolic, diastolic].map(({ amount, type, unit }) => ({
        startDate: seconds(date),
        endDate: seconds(date),
        sampleType: type,
        unit,
        amount,
      }));
      const correlationType = 'HKCorrelationTypeIdentifierBloodPressure';
      const correlation = { startDate: date, endDate: date, correlationType, samples };
      plugin()!.saveCorrelation(correlation, () => resolve(), reject);
    }),
};
