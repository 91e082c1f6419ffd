import { matchValue } from './match-value';

/** Condition under which a question is asked. If an object has both `and` and `or`, only `and` counts. */
export type FormCondition = { and: FormCondition[] } | { or: FormCondition[] } | AnswerCondition;

/** Condition for the answer to the question `id`. All comparisons that are given have to be true. */
export interface AnswerCondition {
  id: string;
  /** choices that the patient must all have made; only for questions that allow several choices */
  all?: unknown[];
  /** choices of which the patient must have made at least one; only for questions that allow several choices */
  any?: unknown[];
  /** `eq` to `lte` are only for questions that allow a single answer. */
  eq?: unknown;
  ne?: unknown;
  gt?: unknown;
  gte?: unknown;
  lt?: unknown;
  lte?: unknown;
  convert?: 'number' | 'date' | 'lowercase';
}

/** Question with its answer, reduced to the fields that conditions read. `a` is missing if the question was skipped. */
export interface AnsweredQuestion {
  id?: string;
  type?: string;
  choices?: readonly (string | { text: string; id?: string })[];
  multiselect?: boolean;
  a?: string;
  answerData?: unknown;
}

/** Returns whether `condition` is met. The answer to the question `condition.id` is looked up in `answered`, then in
 *  `earlierForms`. */
export function isConditionMet(
  condition: FormCondition,
  answered: readonly AnsweredQuestion[],
  earlierForms: readonly { formAnswers?: readonly AnsweredQuestion[] }[] = [],
): boolean {
  const isMet = (part: FormCondition) => isConditionMet(part, answered, earlierForms);
  if ('and' in condition) return condition.and.every(isMet);
  if ('or' in condition) return condition.or.some(isMet);
  const known = [...answered, ...earlierForms.flatMap(({ formAnswers = [] }) => formAnswers)];
  const answer = known.find(({ id }) => id === condition.id);
  if (!answer) return false;
  return hasSeveralValues(answer)
    ? matchList(condition, listValues(answer))
    : matchValue(condition, singleValue(answer));
}

const hasSeveralValues = ({ type, multiselect }: AnsweredQuestion) =>
  type === 'multichoice' || (type === 'select_value' && Boolean(multiselect));

function matchList({ all, any }: AnswerCondition, values: unknown[]): boolean {
  if (!all && !any) return false;
  const texts = values.map(String);
  const isAmong = (value: unknown) => texts.includes(String(value));
  return (all?.every(isAmong) ?? true) && (any?.some(isAmong) ?? true);
}

/** Returns the chosen values of an answer. Depending on the question, these are ids or texts of its choices. */
function listValues({ a, answerData, choices = [] }: AnsweredQuestion): unknown[] {
  const { values } = (answerData ?? {}) as { values?: unknown };
  if (Array.isArray(values)) return values;
  if (Array.isArray(answerData)) {
    if (!answerData.length) return a === undefined ? [] : [a];
    if (answerData.every((value) => typeof value === 'string')) return answerData;
    if (answerData.every((value) => typeof value === 'number') && typeof choices[0] === 'string')
      return answerData.map((place) => choices[place]);
  }
  return a?.split(', ') ?? [];
}

function singleValue({ type, a, answerData }: AnsweredQuestion): unknown {
  if (type === 'form_select_date') return (answerData as { date?: unknown } | undefined)?.date;
  return typeof answerData === 'string' ? answerData : a;
}
