import { texts } from '../../../localization';
import type { FormQuestion } from '../../model/medical-form';

/** Key by which a stored answer finds its question again, even if the form or the language has changed. */
export interface QuestionKey {
  language: string;
  /** Hash for comparing questions in the same language. */
  words: string;
  /** Hash for comparing questions in different languages. For most questions, it contains only what is the same in all
   *  languages, such as the type of the question and the ids of its choices. */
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

/** Returns an id for a "yes_no" question that has none. The question gets it when it is converted to a single choice.
 *  `count` is the number of questions in the form that were converted before it. */
export const convertedId = (count: number): string => CONVERTED + count;

/** Ignores ids from `convertedId`, because they can change when the doctor edits the form. */
const ownId = ({ id }: FormQuestion) => (id?.startsWith(CONVERTED) ? undefined : id || undefined);

/** Returns the ids of a question's choices. A choice without an id has its index instead. */
export const choiceKeys = ({ choices = [] }: FormQuestion): (string | number)[] =>
  choices.map((choice, index) => (typeof choice === 'object' && choice.id ? choice.id : index));

const shapeOf = (question: FormQuestion) => [question.type, choiceKeys(question), question.multiselect];
const parentsOf = ({ condition }: FormQuestion) => JSON.stringify(condition, ['and', 'or', 'id']);
const peopleOf = ({ propertyCondition }: FormQuestion) => JSON.stringify(propertyCondition);

export function keysOf(questions: FormQuestion[]): QuestionKey[] {
  const keys: QuestionKey[] = [];
  const parents = questions.map(parentsOf);
  for (const [index, question] of questions.entries()) {
    const { choices, condition, maxText, minText, q, values } = question;
    const [id, people, shape] = [ownId(question), peopleOf(question), shapeOf(question)];
    const reason = (part: 'kind' | 'words') =>
      JSON.stringify(condition, (name, value) => {
        if (name === 'id') return keys[questions.findIndex((other) => other.id === value)]?.[part] ?? value;
        // `kind` must be the same in all languages. So it contains only how the condition is built: its `and` and `or`,
        // and the questions that it refers to. All other fields are left out, because they contain the expected
        // answers, such as "Yes", which are translated.
        return part === 'words' || /^(and|or|\d*)$/.test(name) ? value : undefined;
      });
    // A question without an id is recognized by its texts and by the key of an earlier question, because a form can
    // contain the same question twice.
    const before = questions.findLastIndex(
      // Some questions disappear when patients correct their age or gender. If the earlier question disappeared, the
      // key of this one would change, and its answer would be lost. So the code takes the last earlier question that
      // everybody is asked, or that is asked of the same people as this one.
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
    // Finds the questions without an id that have the same parent questions and the same structure as this one, so that
    // only the wording can differ. A question without an id also finds itself, so a length of 1 means that there is no
    // other.
    const alike = questions.filter(
      (other, place) => !ownId(other) && parents[place] === parents[index] && digest(shapeOf(other)) === digest(shape),
    );
    keys.push({
      language: texts._language,
      words,
      // `kind` finds the earlier answer to a question, even after the patient has changed the language. If several
      // questions without an id are `alike`, only their words tell them apart. The words are different in each
      // language, so the patient has to answer these questions again after a change of language.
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
