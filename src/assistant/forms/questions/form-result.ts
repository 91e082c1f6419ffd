/*
 * Turns the answered questions into the answers of a completed form and one flat list of its
 * documents. Both come from a single pass, in the order of the questions.
 */
import type { ImageRecord } from '../../../documents';
import type { CompletedMedicalForm } from '../../model/completed-form';
import type { FormAnswer } from '../../model/medical-form';
import type { AnsweredQuestion } from './answered-question';

export type FormResult = Required<Pick<CompletedMedicalForm, 'formAnswers' | 'formImages'>>;

/** Returns the answers and documents of a form. Each document gets its index among all documents of the form. */
export function formResult(answered: AnsweredQuestion[]): FormResult {
  const formImages: FormResult['formImages'] = [];
  // Questions that weren't asked and messages of the bot are left out, so their documents aren't
  // counted either.
  const formAnswers = answered
    .filter(({ skipped, type }) => !skipped && type !== 'form_bot_message')
    .map(({ a, answerAction, answerData, hiddenForPatient, hiddenInPrint, id, q }): FormAnswer => {
      const { answerImages } = (answerData ?? {}) as { answerImages?: ImageRecord[] };
      // `formImages` still holds only the documents of earlier answers here. If the first answer
      // has two, they get 0 and 1, and the next answer starts at 2. The push therefore has to come
      // after this line.
      const images = answerImages?.map((image, index) => ({ ...image, formImgIndex: formImages.length + index }));
      formImages.push(...(images ?? []));
      return {
        q,
        a,
        answerData: images ? { ...(answerData as object), answerImages: images } : answerData,
        answerAction,
        hiddenInPrint,
        hiddenForPatient,
        ...(id !== undefined && { id }),
      };
    });
  return { formAnswers, formImages };
}
