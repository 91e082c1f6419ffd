import type { IsoDate } from '../../shell/requests/wire-types';

/** How a value is shown: 0 US, 1 metric. Stored values are always in US units. */
export type DisplayUnit = 0 | 1;

/** The value that a change replaced, not the new one. */
export interface ReplacedValue {
  /** null: there was none */
  oldValue: number | null;
  dateChanged: IsoDate;
}

export interface ReplacedBloodPressure {
  oldSystolic?: number;
  oldDiastolic?: number;
  dateChanged: IsoDate;
}

/** The latest readings with their histories. A history runs from the oldest change and holds at most 1000. The server
 *  writes its own copy: histories are never sent. */
export interface VitalSigns {
  /** pounds */
  weight?: number | null;
  weightUnit?: DisplayUnit;
  oldWeights?: ReplacedValue[];
  /** inches */
  height?: number | null;
  heightUnit?: DisplayUnit;
  /** degrees Fahrenheit */
  bodyTemperature?: number | null;
  temperatureUnit?: DisplayUnit;
  oldBodyTemperatures?: ReplacedValue[];
  /** mg/dL */
  bloodGlucose?: number | null;
  bloodGlucoseUnit?: DisplayUnit;
  oldBloodGlucoses?: ReplacedValue[];
  /** mmHg */
  bloodPressure?: { systolic?: number; diastolic?: number };
  oldBloodPressures?: ReplacedBloodPressure[];
  /** per minute */
  pulseRate?: number | null;
  oldPulseRates?: ReplacedValue[];
  respiratoryRate?: number | null;
  oldRespiratoryRates?: ReplacedValue[];
}
