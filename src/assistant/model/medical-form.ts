import type { FormCondition } from '../../shell/forms/form-condition';
import type { MultilingualText } from '../../shell/requests/wire-types';

export type { AnswerCondition, FormCondition } from '../../shell/forms/form-condition';

/** A questionnaire as the server defines it. Fields that nobody here knows go along untouched. */
export interface MedicalFormDefinition {
  formName: string;
  /** "typeform" asks one question on each page, anything else asks in a chat */
  formType?: 'typeform' | (string & {});
  formOptions?: FormOptions;
  patientDetails: PatientDetailsSettings;
  questions?: FormQuestion[];
  [other: string]: unknown;
}

export interface FormOptions {
  patientSubmitLabel?: MultilingualText;
  specialistSubmitLabel?: MultilingualText;
  /** first part of the ids of an edition's own cards */
  formTempl?: string;
  /** The button that closes the form says that it may be left out. */
  canSkip?: boolean;
  /** pattern of the date on the completed form */
  dateFormat?: string;
}

/** The first step: who answers. */
export interface PatientDetailsSettings {
  skip?: boolean;
  visibleProps?: string[];
  requiredProps?: string[];
  customLabels?: Record<string, string>;
  /** more fields, filled from the profile: `patientProp` is a path into it, or "age" */
  customProps?: Record<string, { label: string; patientProp: string }>;
  /** the first means no answer */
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
  /** conditions name the question by it */
  id?: string;
  q: string;
  /** an unknown type only shows its text */
  type: QuestionType | (string & {});
  choices?: (string | { text: string; id?: string })[];
  noneOfTheseText?: string;
  minText?: string;
  maxText?: string;
  values?: string[];
  multiselect?: boolean;
  required?: boolean;
  condition?: FormCondition;
  /** asked only when the person's details hold this value */
  propertyCondition?: { prop: string; value: unknown };
  answer_action?: 'book_doctor' | (string & {});
  hiddenInPrint?: boolean;
  hiddenForPatient?: boolean;
  /** "yes_no": asked after a yes, after a no */
  sub?: { q: string };
  sub_no?: { q: string };
}

export interface FormAnswer {
  q: string;
  a?: string;
  /** its form depends on the type of the question */
  answerData?: unknown;
  answerAction?: string;
  hiddenInPrint?: boolean;
  hiddenForPatient?: boolean;
  id?: string;
}

export interface FormPatientData {
  patientProps: { label: string; name: string; value: string }[];
  /** the terms that the patient agreed to */
  agreedText?: string;
}
