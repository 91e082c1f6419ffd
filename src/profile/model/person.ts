export interface BirthDate {
  day: number;
  /** from 1 to 12 */
  month: number;
  year: number;
}

export interface PatientPhone {
  /** telephone code of the country, digits only */
  code: string;
  phoneNumber: string;
}

/** 0 not set, 1 male, 2 female, 3 the person doesn't want to say. */
export type Sex = 0 | 1 | 2 | 3;
