import type { IsoDate, MultilingualText } from '../../shell/requests/wire-types';

/** What a doctor concludes: a diagnosis, a treatment plan or a prescription. */
export interface Conclusion {
  name?: string;
  description?: string;
  prescription?: Prescription;
  treatment?: { medicines?: Medicine[]; description?: string };
  followup?: { needed?: boolean; info?: string };
}

export interface Medicine {
  name: string;
  /** how much and how often */
  dosage?: string;
  /** separated by commas */
  ingredients?: string;
}

/** The fields are those of the service for electronic prescriptions, which sets the first in each. */
export interface PrescribedMedicine extends Medicine {
  photonTreatmentId?: string;
  /** whether a quantity is given */
  dispenseQuantityField?: string | boolean;
  dispenseQuantity?: number | string;
  dispenseUnit?: string;
  dispenseAsWritten?: boolean;
  instructions?: string;
  fillsAllowed?: number;
  daysSupply?: number;
  effectiveDate?: IsoDate;
}

export interface Prescription {
  prescriptionNo: string;
  date: IsoDate;
  patientName?: string;
  patientAge?: number | string;
  /** key of a text */
  patientGender?: string;
  isPregnant?: boolean;
  isBreastfeeding?: boolean;
  doctorName?: MultilingualText;
  doctorHospitalName?: MultilingualText;
  patientDetails?: PatientDetails;
  medicines?: PrescribedMedicine[];
}

/** What a pharmacy must know of who fetches the medicine. */
export interface PatientDetails {
  idType?: 'id_personal' | 'id_idCard' | 'id_passport' | 'id_insurance';
  idNumber?: string;
  country?: string;
  city?: string;
  address?: string;
  contactEmail?: string;
}

/** Where a conclusion came from. */
export interface ConclusionOptions {
  /** of the message that carries it */
  messageId: string;
  allowSendToPharmacy?: boolean;
}
