/*
 * Defines a short questionnaire about a past visit as a constant structure. Its texts pass through
 * `multilingual`, so one definition serves all languages and `define` takes no `say`. The
 * questions are written out as objects, without the helpers of `questionsIn`, whose texts would be
 * in one language.
 */
import { multilingual, text } from '../demo/texts';
import type { DemoForm } from './form';

/** Questionnaire with a page for each question. Each text contains all languages. */
export const afterVisit: DemoForm = {
  name: text('How was your visit?', 'Wie war Ihr Besuch?', 'Как мина посещението?'),
  // The `condition` of the second question refers to the first by its id `again`, so the two must
  // be changed together; `ne: ''` asks for an answer that isn't empty. The cast at the end of
  // `questions` turns off type checking for them, so the compiler won't report a misspelled
  // property.
  define: () => ({
    formType: 'typeform',
    patientDetails: { skip: true },
    questions: [
      {
        id: 'again',
        type: 'singlechoice',
        q: multilingual(text('Would you come again?', 'Würden Sie wiederkommen?', 'Бихте ли дошли отново?')),
        description: multilingual(
          text(
            'Nobody but the clinic sees your answers.',
            'Nur die Klinik sieht Ihre Antworten.',
            'Само клиниката вижда отговорите Ви.',
          ),
        ),
        choices: [multilingual(text('Yes', 'Ja', 'Да')), multilingual(text('No', 'Nein', 'Не'))],
      },
      {
        type: 'multichoice',
        condition: { id: 'again', ne: '' },
        q: multilingual(text('What was good?', 'Was war gut?', 'Какво беше добре?')),
        choices: [
          text('The doctor', 'Die Ärztin oder der Arzt', 'Лекарят'),
          text('The waiting time', 'Die Wartezeit', 'Времето за чакане'),
          text('The rooms', 'Die Räume', 'Помещенията'),
        ].map(multilingual),
      },
      {
        type: 'freetext',
        q: multilingual(text('What can we do better?', 'Was können wir besser machen?', 'Какво да подобрим?')),
        placeholder: multilingual(text('Every hint helps…', 'Jeder Hinweis hilft …', 'Всяка идея помага…')),
        nextBtnLabel: multilingual(text('Go on', 'Weiter', 'Продължете')),
      },
    ] as object[] as [],
  }),
};
