import type { WizardContext } from '../../shell/steps/wizard-step';
import type { CompletedMedicalForm } from '../model/completed-form';
import type { FormAnswer, FormPatientData, MedicalFormDefinition } from '../model/medical-form';

/** Data of one run of a form: what it begins with, and what its steps add. */
export interface MedicalFormContext extends WizardContext {
  medicalFormData: MedicalFormDefinition;
  /** True if the answers will be sent to a doctor. */
  willSendForm?: boolean;
  /** CSS class for the view with the questions. Used by care protocols. */
  cssClass?: string;
  /** Id of the form within its care protocol. */
  id?: string;
  /** Answers to earlier forms of the same care protocol. The `condition` of a question may refer to them. */
  oldData?: { formAnswers?: FormAnswer[] }[];
  formName?: string;

  patientData?: FormPatientData;
  formAnswers?: FormAnswer[];
  formImages?: CompletedMedicalForm['formImages'];
}
