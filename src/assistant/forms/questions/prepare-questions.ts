import type { FormPatientData, FormQuestion } from '../../model/medical-form';
import { convertedId, keysOf, type QuestionKey } from './question-key';

type PatientProps = FormPatientData['patientProps'];

/** Question with the key by which its answer is found again. */
export interface PreparedQuestion extends FormQuestion {
  key: QuestionKey;
}

/** Returns the questions for this person. Those of the old type "yes_no" are converted to newer types. */
export function prepareQuestions(questions: FormQuestion[], patientProps: PatientProps): PreparedQuestion[] {
  let converted = 0;
  const prepared = questions
    .filter((question) => isForPerson(question, patientProps))
    .flatMap((question) => (question.type === 'yes_no' ? convertYesNo(question, converted++) : question));
  const keys = keysOf(prepared);
  return prepared.map((question, index) => ({ ...question, key: keys[index]! }));
}

function isForPerson({ propertyCondition }: FormQuestion, patientProps: PatientProps): boolean {
  if (!propertyCondition) return true;
  const { prop, value } = propertyCondition;
  const own = patientProps.find(({ name }) => name === prop)?.value;
  return own === undefined ? (value ?? undefined) === undefined : own === String(value);
}

/** Converts a "yes_no" question to a single choice, and its follow-up to a question that is answered in writing. */
function convertYesNo(question: FormQuestion, count: number): FormQuestion[] {
  const { choices = [], condition, id = convertedId(count), propertyCondition, q, sub, sub_no: subNo } = question;
  const people = propertyCondition && { propertyCondition };
  const choice: FormQuestion = { type: 'singlechoice', q, id, choices, ...(condition && { condition }), ...people };
  const followUp = sub ?? subNo;
  if (!followUp) return [choice];
  const after = choices[sub ? 0 : 1];
  // If a choice has an id, its answer is that id and not the text.
  const eq = typeof after === 'object' ? (after.id ?? after.text) : after;
  return [choice, { type: 'freetext', q: followUp.q, condition: { id, eq }, ...people }];
}
