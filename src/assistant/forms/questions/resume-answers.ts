import { isConditionMet } from '../../../shell/forms/form-condition';
import type { FormQuestion } from '../../model/medical-form';
import type { AnsweredQuestion } from './answered-question';
import { questionTypes } from './question-types';

export type EarlierForms = Parameters<typeof isConditionMet>[2];

export const isAsked = (
  { condition }: FormQuestion,
  answered: AnsweredQuestion[],
  earlierForms: EarlierForms,
): boolean => !condition || isConditionMet(condition, answered, earlierForms);

const sameness = ({ choices, id, multiselect, q, type, values }: FormQuestion): string =>
  JSON.stringify([id, type, q, choices, values, multiselect]);

/** An answer belongs to a question that still asks the same. */
export const isSameQuestion = (one: FormQuestion, other: FormQuestion): boolean => sameness(one) === sameness(other);

/** Where a form goes on: the questions up to the last one whose answer is known. The form may have changed since, so
 *  each answer looks for its question, and conditions are tested again. */
export function resumeAnswers(
  questions: FormQuestion[],
  saved: AnsweredQuestion[],
  earlierForms?: EarlierForms,
): AnsweredQuestion[] {
  const left = saved.filter(({ skipped }) => !skipped);
  const answered: AnsweredQuestion[] = [];
  let end = 0;
  for (const question of questions) {
    if (!isAsked(question, answered, earlierForms)) {
      answered.push({ ...question, skipped: true });
      continue;
    }
    const index = left.findIndex((known) => isSameQuestion(known, question));
    if (index < 0 && question.type in questionTypes) break;
    const [known] = index < 0 ? [] : left.splice(index, 1);
    answered.push({ ...question, a: known?.a, answerData: known?.answerData, answerAction: known?.answerAction });
    if (known) end = answered.length;
  }
  return answered.slice(0, end);
}
