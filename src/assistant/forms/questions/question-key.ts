import { texts } from '../../../localization';
import type { FormQuestion } from '../../model/medical-form';

/** Identifies a question, so that a stored answer finds it again: even if the doctor has changed the form, if many
 *  questions have the same text ("Since when?"), or if the patient now uses another language. */
export interface QuestionKey {
  language: string;
  /** Hash of the question's texts, its condition and its id. A question without an id uses the hash of the question
   *  before it instead. Hashes from different languages can't be compared. */
  words: string;
  /** Hash of those parts of the question that are the same in every language. */
  kind: string;
}

interface Known {
  key?: QuestionKey;
}

export function isSameQuestion({ key: one }: Known, { key: other }: Known): boolean {
  if (!one || !other) return false;
  return one.language === other.language ? one.words === other.words : one.kind === other.kind;
}

const CONVERTED = 'converted-question-';

/** Returns an id for a "yes_no" question that has none. `count` is the number of "yes_no" questions before it. This
 *  number can change when the doctor edits the form, so `ownId` ignores such an id. */
export const convertedId = (count: number): string => CONVERTED + count;

const ownId = ({ id }: FormQuestion) => (id?.startsWith(CONVERTED) ? undefined : id || undefined);

/** Returns the ids of a question's choices. A choice without an id has its index instead. */
export const choiceKeys = ({ choices = [] }: FormQuestion): (string | number)[] =>
  choices.map((choice, index) => (typeof choice === 'object' && choice.id ? choice.id : index));

const shapeOf = (question: FormQuestion) => [question.type, choiceKeys(question), question.multiselect];
const parentsOf = ({ condition }: FormQuestion) => JSON.stringify(condition, ['and', 'or', 'id']);
const peopleOf = ({ propertyCondition }: FormQuestion) => JSON.stringify(propertyCondition);

/** Returns the keys of a person's questions, in the same order. A question without an id is recognized by the question
 *  before it. In another language, it is recognized only if the form has no second question of the same type with the
 *  same condition, because the two could be confused. */
export function keysOf(questions: FormQuestion[]): QuestionKey[] {
  const keys: QuestionKey[] = [];
  const parents = questions.map(parentsOf);
  for (const [index, question] of questions.entries()) {
    const { choices, condition, maxText, minText, q, values } = question;
    const [id, people, shape] = [ownId(question), peopleOf(question), shapeOf(question)];
    const reason = (part: 'kind' | 'words') =>
      JSON.stringify(condition, (name, value) => {
        if (name === 'id') return keys[questions.findIndex((other) => other.id === value)]?.[part] ?? value;
        // Conditions contain texts of answers, which differ between languages. So `kind` leaves them out.
        return part === 'words' || /^(and|or|\d*)$/.test(name) ? value : undefined;
      });
    // Skips questions with another `propertyCondition`: they appear and disappear when the patient changes the personal
    // details.
    const before = questions.findLastIndex(
      (other, place) => place < index && [undefined, people].includes(peopleOf(other)),
    );
    const words = digest([
      id ?? [keys[before]?.words],
      reason('words'),
      people,
      shape,
      q,
      choices,
      values,
      minText,
      maxText,
    ]);
    const alike = questions.filter(
      (other, place) => !ownId(other) && parents[place] === parents[index] && digest(shapeOf(other)) === digest(shape),
    );
    keys.push({
      language: texts._language,
      words,
      // For a choice from a long list, the hash contains the list's `values`. They have no ids and differ between
      // languages, so such an answer isn't found again in another language.
      kind: id || alike.length === 1 ? digest([id ?? [reason('kind')], shape, values]) : words,
    });
  }
  return keys;
}

/** Returns a short hash, because it is stored with each answer. */
function digest(value: unknown): string {
  const text = JSON.stringify(value);
  return [0x01000193, 0x85ebca6b]
    .map((factor) => {
      let sum = 0x811c9dc5;
      for (let at = 0; at < text.length; at++) sum = Math.imul(sum ^ text.charCodeAt(at), factor);
      return (sum >>> 0).toString(36);
    })
    .join('-');
}
