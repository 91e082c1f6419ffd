import type { FormCondition } from '../../shell/forms/form-condition';
import type { MultilingualText } from '../../shell/requests/wire-types';

export type { AnswerCondition, FormCondition } from '../../shell/forms/form-condition';

/** Form as the service defines it. Fields that the application doesn't know are passed on unchanged. */
export interface MedicalFormDefinition {
  formName: string;
  /** "typeform" shows one question on each page. With any other value, a bot asks the questions in a chat. */
  formType?: 'typeform' | (string & {});
  formOptions?: FormOptions;
  patientDetails: PatientDetailsSettings;
  questions?: FormQuestion[];
  [other: string]: unknown;
}

export interface FormOptions {
  patientSubmitLabel?: MultilingualText;
  specialistSubmitLabel?: MultilingualText;
  /** A clinic's edition may bring its own template for the card of the completed form. The name of that template is
   *  this text, followed by "-completed". */
  formTempl?: string;
  /** True if the button that closes the form is labelled "Skip". */
  canSkip?: boolean;
  /** Format of the date on the completed form. */
  dateFormat?: string;
}

/** Settings of the first step, which asks for the details of the person who fills in the form. */
export interface PatientDetailsSettings {
  skip?: boolean;
  visibleProps?: string[];
  requiredProps?: string[];
  customLabels?: Record<string, string>;
  /** Additional fields, filled in from the profile. `patientProp` is a path in the profile, or "age". */
  customProps?: Record<string, { label: string; patientProp: string }>;
  /** Choices for the gender. The first one means that nothing is specified. */
  genderList?: string[];
  confirmationText?: string;
  confirmShort?: string;
  confirmLink?: string;
  confirmNotRequired?: boolean;
}

export type QuestionType =
  | 'freetext'
  | 'multichoice'
  | 'singlechoice'
  | 'select_from_range'
  | 'select_doctor'
  | 'select_value'
  | 'yes_no'
  | 'form_file_upload'
  | 'form_select_date'
  | 'signature'
  | 'form_bot_message';

export interface FormQuestion {
  /** Id by which conditions refer to the question. */
  id?: string;
  q: string;
  /** A question of an unknown type only shows its text. */
  type: QuestionType | (string & {});
  choices?: (string | { text: string; id?: string })[];
  noneOfTheseText?: string;
  minText?: string;
  maxText?: string;
  values?: string[];
  multiselect?: boolean;
  required?: boolean;
  condition?: FormCondition;
  /** The question is asked only if the personal detail `prop` has this `value`. */
  propertyCondition?: { prop: string; value: unknown };
  answer_action?: 'book_doctor' | (string & {});
  hiddenInPrint?: boolean;
  hiddenForPatient?: boolean;
  /** Question that is asked after a yes to this "yes_no" question. */
  sub?: { q: string };
  /** Question that is asked after a no to this "yes_no" question. Ignored if `sub` is set. */
  sub_no?: { q: string };
}

export interface FormAnswer {
  q: string;
  a?: string;
  /** Data whose structure depends on the type of the question. */
  answerData?: unknown;
  answerAction?: string;
  hiddenInPrint?: boolean;
  hiddenForPatient?: boolean;
  id?: string;
}

export interface FormPatientData {
  patientProps: { label: string; name: string; value: string }[];
  /** Text of the terms that the patient has agreed to. */
  agreedText?: string;
}
