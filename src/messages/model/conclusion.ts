import type { IsoDate, MultilingualText } from '../../shell/requests/wire-types';

/** What a doctor ends a consultation with. */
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

export interface Prescription {
  prescriptionNo: string | number;
  date?: IsoDate;
  patientName?: string;
  patientAge?: string | number;
  /** key of a text, such as "female" */
  patientGender?: string;
  isPregnant?: boolean;
  isBreastfeeding?: boolean;
  doctorName?: MultilingualText;
  doctorHospitalName?: MultilingualText;
  patientDetails?: Partial<PatientDetails>;
  medicines?: PrescribedMedicine[];
}

/** The fields after the first belong to the service for electronic prescriptions. */
export interface PrescribedMedicine extends Medicine {
  photonTreatmentId?: string;
  dispenseQuantityField?: boolean;
  dispenseQuantity?: string | number;
  dispenseUnit?: string;
  dispenseAsWritten?: boolean;
  instructions?: string;
  fillsAllowed?: string | number;
  daysSupply?: string | number;
  effectiveDate?: IsoDate;
}

export type IdType = 'id_personal' | 'id_idCard' | 'id_passport' | 'id_insurance';

/** Who a prescription is for, as a pharmacy asks for it. */
export interface PatientDetails {
  idType: IdType;
  idNumber: string;
  country: string;
  city: string;
  address: string;
  contactEmail: string;
}

/** Where a conclusion came from. */
export interface ConclusionOptions {
  /** of the message that carries it */
  messageId: string;
  allowSendToPharmacy?: boolean;
}
