import type { ImageRecord } from '../../documents';
import type { FormAnswer, FormOptions, FormPatientData } from './medical-form';

/** An answered questionnaire, as conversations and care protocols keep it. */
export interface CompletedMedicalForm {
  formName: string;
  formOptions?: FormOptions;
  formAnswers?: FormAnswer[];
  /** `formImgIndex` is the place among all documents of the form */
  formImages?: (ImageRecord & { formImgIndex: number })[];
  patientData: FormPatientData;
  /** local time without a zone: "2024-04-02T09:30:00" */
  completedDate?: string;
  completedFormId: string;
  completedByPatient: boolean;
  completedByUserId: string;
  formRequestingDoctorId?: string;
  /** older records, in place of `formAnswers` and `completedDate` */
  patientAnswers?: FormAnswer[];
  dateCreated?: string;
}

/** What a conversation message carries when it asks for a form, or brings one back. */
export interface FormCustomData {
  medicalFormId?: string;
  formName?: string;
  formRequestingDoctorId?: string;
  formSent?: boolean;
  medicalFormData?: CompletedMedicalForm;
}
