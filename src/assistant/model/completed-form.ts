import type { ImageRecord } from '../../documents';
import type { FormAnswer, FormOptions, FormPatientData } from './medical-form';

/** Completed form, as conversations and care protocols store it. */
export interface CompletedMedicalForm {
  formName: string;
  formOptions?: FormOptions;
  formAnswers?: FormAnswer[];
  /** All documents that were attached to the form. Each answer also contains its own documents. In both places,
   *  `formImgIndex` is the document's position in this array. */
  formImages?: (ImageRecord & { formImgIndex: number })[];
  patientData: FormPatientData;
  /** Local time without a time zone, such as "2024-04-02T09:30:00". */
  completedDate?: string;
  completedFormId: string;
  completedByPatient: boolean;
  completedByUserId: string;
  formRequestingDoctorId?: string;
  /** Older records have these two fields in place of `formAnswers` and `completedDate`. */
  patientAnswers?: FormAnswer[];
  dateCreated?: string;
}

/** Fields of a conversation message that asks for a form, or that contains a completed one. */
export interface FormCustomData {
  medicalFormId?: string;
  formName?: string;
  formRequestingDoctorId?: string;
  formSent?: boolean;
  medicalFormData?: CompletedMedicalForm;
}
