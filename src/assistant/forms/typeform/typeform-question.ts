import { getLanguageText } from '../../../localization';
import type { FormQuestion } from '../../model/medical-form';

/** Question that is shown on a page of its own. */
export interface TypeformQuestion extends FormQuestion {
  description?: string;
  placeholder?: string;
  nextBtnLabel?: string;
}

const TEXTS = ['q', 'description', 'nextBtnLabel', 'placeholder', 'noneOfTheseText', 'minText', 'maxText'] as const;

/** Returns the question with its texts in the user's language. The service sends them in all languages. */
export function inUserLanguage(question: TypeformQuestion): TypeformQuestion {
  const given = TEXTS.filter((name) => question[name] !== undefined);
  const { choices, values } = question;
  return {
    ...question,
    ...Object.fromEntries(given.map((name) => [name, getLanguageText(question[name])])),
    ...(choices && {
      choices: choices.map((choice) =>
        typeof choice === 'string' ? getLanguageText(choice) : { ...choice, text: getLanguageText(choice.text) },
      ),
    }),
    ...(values && { values: values.map((value) => getLanguageText(value)) }),
  };
}
