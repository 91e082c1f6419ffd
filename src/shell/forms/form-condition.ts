import { matchValue } from './match-value';

/** `and` counts before `or`. */
export type FormCondition = { and: FormCondition[] } | { or: FormCondition[] } | AnswerCondition;

/** Compares the answer to the question `id`. Every given comparison must hold. */
export interface AnswerCondition {
  id: string;
  /** `all` and `any` are for answers of several values, the others for one value. */
  all?: unknown[];
  any?: unknown[];
  eq?: unknown;
  ne?: unknown;
  gt?: unknown;
  gte?: unknown;
  lt?: unknown;
  lte?: unknown;
  convert?: 'number' | 'date' | 'lowercase';
}

/** What a condition reads of a question and its answer. One that was passed over has no `a`. */
export interface AnsweredQuestion {
  id?: string;
  type?: string;
  choices?: readonly (string | { text: string; id?: string })[];
  multiselect?: boolean;
  a?: string;
  answerData?: unknown;
}

/** Whether a question is asked after these answers. Those of earlier forms count where this form has none. */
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

/** Choices are known by their ids, by their places, or by their texts, as the question has them. */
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
