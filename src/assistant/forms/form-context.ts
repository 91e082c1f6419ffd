import type { WizardContext } from '../../shell/steps/wizard-step';
import type { CompletedMedicalForm } from '../model/completed-form';
import type { FormAnswer, FormPatientData, MedicalFormDefinition } from '../model/medical-form';

/** One run of a form: what it begins with, and what its steps find out. */
export interface MedicalFormContext extends WizardContext {
  medicalFormData: MedicalFormDefinition;
  /** The answers go to a doctor. */
  willSendForm?: boolean;
  /** style of the questions' view, for apps */
  cssClass?: string;
  /** within its app */
  id?: string;
  /** answers of the same app on which conditions may depend */
  oldData?: { formAnswers?: FormAnswer[] }[];
  formName?: string;

  patientData?: FormPatientData;
  formAnswers?: FormAnswer[];
  formImages?: CompletedMedicalForm['formImages'];
}
