import type { IsoDate, MultilingualText } from '../../shell/requests/wire-types';

/** Result of a consultation: a diagnosis, a treatment plan or a prescription. */
export interface Conclusion {
  name?: string;
  description?: string;
  prescription?: Prescription;
  treatment?: { medicines?: Medicine[]; description?: string };
  followup?: { needed?: boolean; info?: string };
}

export interface Medicine {
  name: string;
  /** Text that says how much to take and how often. */
  dosage?: string;
  /** Names of the ingredients, separated by commas. */
  ingredients?: string;
}

/** Medicine of a prescription. `photonTreatmentId` is set only if the prescription is electronic. */
export interface PrescribedMedicine extends Medicine {
  photonTreatmentId?: string;
  /** Set if the prescription says how much of the medicine the pharmacy hands out. */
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
  /** Key of the translated text for the patient's gender. */
  patientGender?: string;
  isPregnant?: boolean;
  isBreastfeeding?: boolean;
  doctorName?: MultilingualText;
  doctorHospitalName?: MultilingualText;
  patientDetails?: PatientDetails;
  medicines?: PrescribedMedicine[];
}

/** Details of the patient that a pharmacy asks for before it hands out a medicine. */
export interface PatientDetails {
  idType?: 'id_personal' | 'id_idCard' | 'id_passport' | 'id_insurance';
  idNumber?: string;
  country?: string;
  city?: string;
  address?: string;
  contactEmail?: string;
}

/** Options for opening a conclusion. */
export interface ConclusionOptions {
  /** Id of the message that contains the conclusion. */
  messageId: string;
  allowSendToPharmacy?: boolean;
}
