import type { FormPatientData, FormQuestion } from '../../model/medical-form';
import { convertedId, keysOf, type QuestionKey } from './question-key';

type PatientProps = FormPatientData['patientProps'];

/** A question as it is asked. */
export interface PreparedQuestion extends FormQuestion {
  key: QuestionKey;
}

/** The questions that this person is asked at all. Questions of an older kind become those that replaced it. */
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

/** One choice, and a question in writing that follows one of the two. */
function convertYesNo(question: FormQuestion, count: number): FormQuestion[] {
  const { choices = [], condition, id = convertedId(count), propertyCondition, q, sub, sub_no: subNo } = question;
  const people = propertyCondition && { propertyCondition };
  const choice: FormQuestion = { type: 'singlechoice', q, id, choices, ...(condition && { condition }), ...people };
  const followUp = sub ?? subNo;
  if (!followUp) return [choice];
  const after = choices[sub ? 0 : 1];
  // The answer to a choice with an id is that id.
  const eq = typeof after === 'object' ? (after.id ?? after.text) : after;
  return [choice, { type: 'freetext', q: followUp.q, condition: { id, eq }, ...people }];
}
