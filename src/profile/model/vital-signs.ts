import type { IsoDate } from '../../shell/requests/wire-types';

/** Unit in which a value is shown: 0 US, 1 metric. Values are always stored in US units. */
export type DisplayUnit = 0 | 1;

/** Entry of a field's history: the old value that was replaced, and the time of the change. */
export interface ReplacedValue {
  /** null if there was no value before */
  oldValue: number | null;
  dateChanged: IsoDate;
}

export interface ReplacedBloodPressure {
  oldSystolic?: number;
  oldDiastolic?: number;
  dateChanged: IsoDate;
}

/** Never send histories such as `oldWeights`, because the server updates them itself. */
export interface VitalSigns {
  /** in pounds */
  weight?: number | null;
  weightUnit?: DisplayUnit;
  /** previous weights, the oldest first */
  oldWeights?: ReplacedValue[];
  /** in inches */
  height?: number | null;
  heightUnit?: DisplayUnit;
  /** in degrees Fahrenheit */
  bodyTemperature?: number | null;
  temperatureUnit?: DisplayUnit;
  oldBodyTemperatures?: ReplacedValue[];
  /** in mg/dL */
  bloodGlucose?: number | null;
  bloodGlucoseUnit?: DisplayUnit;
  oldBloodGlucoses?: ReplacedValue[];
  /** in mmHg */
  bloodPressure?: { systolic?: number; diastolic?: number };
  oldBloodPressures?: ReplacedBloodPressure[];
  /** beats per minute */
  pulseRate?: number | null;
  oldPulseRates?: ReplacedValue[];
  respiratoryRate?: number | null;
  oldRespiratoryRates?: ReplacedValue[];
}
