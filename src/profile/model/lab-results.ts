import type { ChildRestService } from '../../shell/requests/rest-service';
import type { IsoDate } from '../../shell/requests/wire-types';

export interface LabResult {
  _id: string;
  /** catalogue id; 0 for a panel read from a lab sheet */
  id: number;
  name: string;
  isPanel: boolean;
  isActive: boolean;
  /** the day that the patient gave */
  dateCreated: IsoDate;
  /** One for a single test, one for each chosen test of a panel. Left out when there is none: a single test gets its value
   *  with a second request, which may get lost. */
  values?: LabResultValue[];
}

export interface LabResultValue {
  /** catalogue id of the test; 0 in a panel read from a lab sheet */
  id: number;
  /** as the patient typed it */
  value: string;
  units?: string;
  isPanel?: boolean;
  /** only where the catalogue has none */
  name?: string;
  _id?: string;
}

/** A test or a panel of the server's catalogue. */
export interface LabCatalogItem {
  id: number;
  _id: string;
  /** title; only panels have it */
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

/** What the server read from the picture of a lab sheet. */
export interface LabSheetScan {
  name: string;
  values: { name: string; value: string }[];
}

declare module '../../shell/requests/rest-service' {
  interface RestServices {
    /** Child of `profile`. A changed single test is sent with its one value in place of the list. */
    labResult: ChildRestService<LabResult>;
  }
}
