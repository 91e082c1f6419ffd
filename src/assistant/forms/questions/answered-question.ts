import type { FormQuestion } from '../../model/medical-form';
import type { QuestionKey } from './question-key';

/** An answer as conditions, results and the stored progress have it. */
export interface GivenAnswer {
  a?: string;
  answerData?: unknown;
  answerAction?: string;
}

export interface AnsweredQuestion extends FormQuestion, GivenAnswer {
  /** Answers that an earlier version has stored lack it. */
  key?: QuestionKey;
  /** Its condition didn't hold. */
  skipped?: boolean;
}
