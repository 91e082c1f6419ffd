/*
 * Works out how much of a form is already answered when it is opened again. `QuestionRun` sends
 * the stored answers through `withKeys` and then through `resumeAnswers`, whose result becomes the
 * start of its list. Both use `isAsked`, so conditions are judged alike on resuming and on asking.
 */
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

/** Adds the keys of questions that an earlier version of the application has stored without them. */
export function withKeys(saved: AnsweredQuestion[]): AnsweredQuestion[] {
  if (saved.every(({ key }) => key)) return saved;
  const keys = keysOf(saved);
  return saved.map((question, index) => ({ ...question, key: keys[index] }));
}

/** Returns the questions that needn't be asked again, with their answers from `saved`. */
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
    // Taken out of `left`, so that one stored answer can't serve two questions.
    const [known] = index < 0 ? [] : left.splice(index, 1);
    answered.push({ ...question, ...inWords(question, known) });
    if (known) end = answered.length;
  }
  // Cuts off what was only skipped or passed over after the last stored answer: with `a` stored,
  // `x` skipped and `c` open, only `a` is returned, and the run judges `x` again.
  return answered.slice(0, end);
}
