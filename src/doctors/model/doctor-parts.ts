import type { IsoDate, MultilingualText } from '../../shell/requests/wire-types';

export interface AwayMode {
  awayCustomText?: MultilingualText;
  receiveUrgentMessages?: boolean;
  /** available again from then on */
  untilDate?: IsoDate;
}

export interface DoctorPatientSetting {
  onlyVisitedPatients?: boolean;
  isBusyDoctor?: boolean;
  /** takes no questions */
  denyAsk?: boolean;
  hasVideoCalendar?: boolean;
  coordinators?: unknown[];
}

/** Own style of a doctor's patients, who may see this doctor's group only. */
export interface DoctorAssets {
  isIsolated?: boolean;
  groupCode?: string;
  isolationName?: MultilingualText;
}

export interface RatingScore {
  avg: number;
  count: number;
}

/** Lists hold numbers, records sometimes the same as text: compare as texts. */
export type SpecialtyCode = number | string;

/** "dr", "assocprof" and "prof" are built in; the server may send more */
export type DoctorTitle = string;

/** 1 an hour, 2 one or two hours, 3 a few hours, 4 a day, 5 one or two days */
export type ResponseType = 1 | 2 | 3 | 4 | 5;
