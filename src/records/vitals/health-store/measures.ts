import type { PatientProfile } from '../../../profile';

/** Value that both the phone's health store and the record contain, in the same unit. */
interface Measure {
  type: `HKQuantityTypeIdentifier${string}`;
  unit: string;
  field: keyof PatientProfile;
  /** for a blood pressure: which of its two numbers this is */
  part?: 'systolic' | 'diastolic';
}

/** Values in the order in which the phone asks the user for access to them. */
export const measures = [
  { type: 'HKQuantityTypeIdentifierHeight', unit: 'in', field: 'height' },
  { type: 'HKQuantityTypeIdentifierHeartRate', unit: 'count/min', field: 'pulseRate' },
  { type: 'HKQuantityTypeIdentifierBodyTemperature', unit: 'degF', field: 'bodyTemperature' },
  { type: 'HKQuantityTypeIdentifierBloodPressureSystolic', unit: 'mmHg', field: 'bloodPressure', part: 'systolic' },
  { type: 'HKQuantityTypeIdentifierBloodPressureDiastolic', unit: 'mmHg', field: 'bloodPressure', part: 'diastolic' },
  { type: 'HKQuantityTypeIdentifierRespiratoryRate', unit: 'count/min', field: 'respiratoryRate' },
  { type: 'HKQuantityTypeIdentifierBodyMass', unit: 'lb', field: 'weight' },
  { type: 'HKQuantityTypeIdentifierBloodGlucose', unit: 'mg/dl', field: 'bloodGlucose' },
] as const satisfies Measure[];

export type HealthMeasure = (typeof measures)[number];
