import type { IsoDate, MultilingualText } from '../../shell/requests/wire-types';

export interface AwayMode {
  awayCustomText?: MultilingualText;
  receiveUrgentMessages?: boolean;
  /** date from which the doctor is available again */
  untilDate?: IsoDate;
}

export interface DoctorPatientSetting {
  onlyVisitedPatients?: boolean;
  isBusyDoctor?: boolean;
  /** true if the doctor takes no questions */
  denyAsk?: boolean;
  hasVideoCalendar?: boolean;
  coordinators?: unknown[];
}

/** Settings for the patients of a doctor or clinic. If `isIsolated` is true, these patients see only doctors of the
 *  same group. */
export interface DoctorAssets {
  isIsolated?: boolean;
  groupCode?: string;
  isolationName?: MultilingualText;
}

export interface RatingScore {
  avg: number;
  count: number;
}

/** Code of a specialty. Lists of specialties have it as a number, but doctors' records may have it as a string. So
 *  compare codes as strings. */
export type SpecialtyCode = number | string;

/** Key of a title. "dr", "assocprof" and "prof" are built in, and the server may send others. */
export type DoctorTitle = string;

/** Usual response time: 1 = one hour, 2 = one or two hours, 3 = a few hours, 4 = one day, 5 = one or two days. */
export type ResponseType = 1 | 2 | 3 | 4 | 5;
