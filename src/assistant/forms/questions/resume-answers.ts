import { isConditionMet } from '../../../shell/forms/form-condition';
import type { FormQuestion } from '../../model/medical-form';
import type { AnsweredQuestion } from './answered-question';
import type { PreparedQuestion } from './prepare-questions';
import { isSameQuestion, keysOf } from './question-key';
import { inWords, questionTypes } from './question-types';

export type EarlierForms = Parameters<typeof isConditionMet>[2];

export const isAsked = (
  { condition }: FormQuestion,
  answered: AnsweredQuestion[],
  earlierForms: EarlierForms,
): boolean => !condition || isConditionMet(condition, answered, earlierForms);

/** An earlier version has kept all questions up to the last answer, without their keys. */
export function withKeys(saved: AnsweredQuestion[]): AnsweredQuestion[] {
  if (saved.every(({ key }) => key)) return saved;
  const keys = keysOf(saved);
  return saved.map((question, index) => ({ ...question, key: keys[index] }));
}

/** Where a form goes on: the questions up to the last one whose answer is known. The form may have changed since, so
 *  each answer looks for its question, and conditions are tested again. */
export function resumeAnswers(
  questions: PreparedQuestion[],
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
    answered.push({ ...question, ...inWords(question, known) });
    if (known) end = answered.length;
  }
  return answered.slice(0, end);
}
