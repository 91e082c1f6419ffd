import type { AnsweredForm } from '../../user-data';
import type { BlockAttributes, ChoiceValue, FormBlock } from './form-block';
import { readDay } from './read-day';

type LoginFormAnswer = AnsweredForm['answers'][number];

/** answers by the id of their question */
export type Answers = Record<string, { value: string | number | ChoiceValue[] }>;

const labelOf = ({ choices }: BlockAttributes, value: ChoiceValue): string =>
  choices?.find((choice) => choice.value === value)?.label || String(value);

/** Returns an answer both as text for doctors and as data. Returns undefined for a block without an answer. */
export function buildAnswer({ id, name, attributes }: FormBlock, answers: Answers): LoginFormAnswer | undefined {
  const answer = answers[id];
  if (!answer) return undefined;
  const { value } = answer;
  const a = [value].flat().map((part) => labelOf(attributes, part));
  return { id, q: attributes.label, a: a.join(', '), answerData: dataOf(value) };

  function dataOf(given: typeof value): unknown {
    if (name === 'date') return { date: readDay(String(given), attributes) };
    return name === 'multiple-choice' && !attributes.multiple ? [given].flat()[0] : given;
  }
}
