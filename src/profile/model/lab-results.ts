import type { ChildRestService } from '../../shell/requests/rest-service';
import type { IsoDate } from '../../shell/requests/wire-types';

export interface LabResult {
  _id: string;
  /** id in the catalogue; 0 for a panel read from a lab sheet */
  id: number;
  name: string;
  isPanel: boolean;
  isActive: boolean;
  /** date of the result, as entered by the patient */
  dateCreated: IsoDate;
  /** Missing while a single test has no value yet, because the value is sent with a second request. */
  values?: LabResultValue[];
}

export interface LabResultValue {
  /** id of the test in the catalogue; 0 for a test that was read from a lab sheet */
  id: number;
  /** text as the patient has typed it */
  value: string;
  units?: string;
  isPanel?: boolean;
  /** name of a test that was read from a lab sheet; missing for a test from the catalogue */
  name?: string;
  _id?: string;
}

/** Test or panel in the server's catalogue. */
export interface LabCatalogItem {
  id: number;
  _id: string;
  /** title of a panel; missing for a test */
  panel?: string;
  loinc: {
    id: string;
    component: string;
    longName: string;
    units?: string;
    /** reference range */
    curated?: string;
    refs?: unknown[];
  };
  component?: { refs?: unknown[] };
  children?: LabCatalogItem[];
}

/** Values that the server has read from the picture of a lab sheet. */
export interface LabSheetScan {
  name: string;
  values: { name: string; value: string }[];
}

declare module '../../shell/requests/rest-service' {
  interface RestServices {
    /** requests for the lab results in a profile */
    labResult: ChildRestService<LabResult>;
  }
}
