import { texts } from '../../../localization';
import type { FormQuestion } from '../../model/medical-form';

/** By what a question is known again. The doctor may have changed the form since it was answered, many questions say the same
 *  ("Since when?"), and the patient may read another language by now. */
export interface QuestionKey {
  language: string;
  /** what it says, and after which answer or question */
  words: string;
  /** what it is in every language */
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

/** Of a question of an older kind. Its number changes with the questions before it. */
export const convertedId = (count: number): string => CONVERTED + count;

const ownId = ({ id }: FormQuestion) => (id?.startsWith(CONVERTED) ? undefined : id || undefined);

/** Choices are known by their ids, or else by their places from 0. */
export const choiceKeys = ({ choices = [] }: FormQuestion): (string | number)[] =>
  choices.map((choice, index) => (typeof choice === 'object' && choice.id ? choice.id : index));

const shapeOf = (question: FormQuestion) => [question.type, choiceKeys(question), question.multiselect];
const parentsOf = ({ condition }: FormQuestion) => JSON.stringify(condition, ['and', 'or', 'id']);
const peopleOf = ({ propertyCondition }: FormQuestion) => JSON.stringify(propertyCondition);

/** Of all questions that a person is asked, in their order. Most are known by their ids. One without is known by the question
 *  before it; in another language only where its parent has no other of its kind: the doctor may have exchanged the two. */
export function keysOf(questions: FormQuestion[]): QuestionKey[] {
  const keys: QuestionKey[] = [];
  const parents = questions.map(parentsOf);
  for (const [index, question] of questions.entries()) {
    const { choices, condition, maxText, minText, q, values } = question;
    const [id, people, shape] = [ownId(question), peopleOf(question), shapeOf(question)];
    const reason = (part: 'kind' | 'words') =>
      JSON.stringify(condition, (name, value) => {
        if (name === 'id') return keys[questions.findIndex((other) => other.id === value)]?.[part] ?? value;
        // An answer is compared with words, which are of one language.
        return part === 'words' || /^(and|or|\d*)$/.test(name) ? value : undefined;
      });
    // Questions for certain people come and go with what the patient says of themselves.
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
      // The values of a long list have no ids, and an order of their own in each language.
      kind: id || alike.length === 1 ? digest([id ?? [reason('kind')], shape, values]) : words,
    });
  }
  return keys;
}

/** Short, since it is stored with each answer. */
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
