/*
 * Holds the shape of a demo questionnaire and the helpers that build its questions. A caller of
 * `define` passes a `Say` for one language, and a questionnaire can hand it on to `questionsIn`.
 */
import type { FormQuestion, MedicalFormDefinition } from '../../src/assistant';
import type { Text } from '../demo/texts';

export type Say = (value: Text) => string;

/** Questionnaire that the demo's doctors send. */
export interface DemoForm {
  name: Text;
  /**
   * Takes `say` so that one questionnaire can be produced in any language that the texts have.
   */
  define(say: Say): Pick<MedicalFormDefinition, 'formOptions' | 'formType' | 'patientDetails' | 'questions'>;
}

/**
 * Leaves out the properties that the helpers set themselves. As `more` is spread last, it would
 * otherwise overwrite them.
 */
type More = Omit<Partial<FormQuestion>, 'choices' | 'type' | 'q'>;

/** Returns functions that create questions in one language. */
export const questionsIn = (say: Say) => ({
  write: (q: Text, more?: More): FormQuestion => ({ type: 'freetext', q: say(q), ...more }),
  choose: (q: Text, choices: Text[], more?: More): FormQuestion => ({
    type: 'singlechoice',
    q: say(q),
    choices: choices.map(say),
    ...more,
  }),
  chooseSome: (q: Text, choices: Text[], more?: More): FormQuestion => ({
    type: 'multichoice',
    q: say(q),
    choices: choices.map(say),
    ...more,
  }),
  // For types without a helper of their own. Only `q` is translated; `choices` and other extras
  // must already be strings in the right language.
  other: (type: FormQuestion['type'], q: Text, more?: More & { choices?: string[] }): FormQuestion => ({
    type,
    q: say(q),
    ...more,
  }),
});
