import type { FormQuestion } from '../../model/medical-form';
import type { QuestionKey } from './question-key';

/** Patient's answer to a question of a form, as it is stored and sent. */
export interface GivenAnswer {
  a?: string;
  answerData?: unknown;
  answerAction?: string;
}

export interface AnsweredQuestion extends FormQuestion, GivenAnswer {
  /** Missing if an earlier version of the application has stored the answer. */
  key?: QuestionKey;
  /** True if the question wasn't asked, because its condition wasn't met. */
  skipped?: boolean;
}
