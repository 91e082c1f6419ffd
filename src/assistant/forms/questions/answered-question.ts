import type { FormQuestion } from '../../model/medical-form';

/** An answer as conditions, results and the stored progress have it. */
export interface GivenAnswer {
  a?: string;
  answerData?: unknown;
  answerAction?: string;
}

export interface AnsweredQuestion extends FormQuestion, GivenAnswer {
  /** Its condition didn't hold. */
  skipped?: boolean;
}
