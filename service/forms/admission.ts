/*
 * Defines a questionnaire for admission to a clinic, which mixes questions from the helpers of
 * `questionsIn` with questions written out as objects. `define` receives `say`, and the helpers
 * use it to turn each question into one language. Texts outside the helpers' own parameters, such
 * as labels, hints and the choices of literal questions, go through `say` here. The order of the
 * array is the order of the questions in the definition.
 */
import { text } from '../demo/texts';
import { type DemoForm, questionsIn } from './form';
import { NO, YES } from './words';

/** Questionnaire that has every kind of question. */
export const admission: DemoForm = {
  name: text('Admission to the clinic', 'Aufnahme in die Klinik', 'Прием в клиниката'),
  // Each call builds a new definition in the language of `say`. A text added here without `say` or
  // a helper would stay an object with several languages, where the definition needs a string.
  define(say) {
    // `choose` isn't taken, because the single choice below needs choices with an `id` of their
    // own, and `choose` makes plain strings. `other` copies its extra properties unchanged, which
    // is why `values` is mapped with `say` before it is passed. The range question adds `choices`
    // after spreading the result of `other`; its numbers are the same in each language and need no
    // `say`.
    const { chooseSome, other, write } = questionsIn(say);
    // `patientSubmitLabel` is the exception to `say`: one string holds all three languages, a line
    // for each, marked with `en:`, `de:` or `bg:`. A change to the label must keep this form in
    // each line. The age is a custom property of the patient's details rather than a question, and
    // gender is the one required detail. Only the questions `reason` and `emergency` set an `id`
    // here.
    return {
      formOptions: {
        patientSubmitLabel: 'en: Send to the clinic\nde: An die Klinik senden\nbg: Изпращане до клиниката',
      },
      patientDetails: {
        requiredProps: ['gender'],
        customProps: { customProp1: { label: say(text('Age', 'Alter', 'Възраст')), patientProp: 'age' } },
      },
      questions: [
        other(
          'form_bot_message',
          text(
            'Please bring your insurance card. The way to us: www.clinic.example/way',
            'Bitte bringen Sie Ihre Versichertenkarte mit. Der Weg zu uns: www.clinic.example/way',
            'Моля, носете здравноосигурителната си книжка. Как да стигнете: www.clinic.example/way',
          ),
        ),
        write(text('Why are you coming?', 'Warum kommen Sie?', 'Защо идвате?'), { id: 'reason' }),
        {
          type: 'singlechoice',
          id: 'emergency',
          q: say(text('Is somebody coming with you?', 'Begleitet Sie jemand?', 'Придружава ли Ви някой?')),
          choices: [
            { id: 'yes', text: say(YES) },
            { id: 'no', text: say(NO) },
          ],
        },
        chooseSome(
          text('What do you need in your room?', 'Was brauchen Sie im Zimmer?', 'От какво се нуждаете в стаята?'),
          [
            text('A low bed', 'Ein niedriges Bett', 'Ниско легло'),
            text('Quiet', 'Ruhe', 'Тишина'),
            text('A place for a wheelchair', 'Platz für einen Rollstuhl', 'Място за инвалидна количка'),
          ],
          { noneOfTheseText: say(text('Nothing', 'Nichts', 'От нищо')) },
        ),
        {
          ...other(
            'select_from_range',
            text('How well can you walk?', 'Wie gut können Sie gehen?', 'Колко добре ходите?'),
          ),
          choices: ['1', '2', '3', '4', '5'],
          minText: say(text('Not at all', 'Gar nicht', 'Никак')),
          maxText: say(text('Very well', 'Sehr gut', 'Много добре')),
        },
        {
          type: 'yes_no',
          q: say(text('Do you have allergies?', 'Haben Sie Allergien?', 'Имате ли алергии?')),
          choices: [say(YES), say(NO)],
          sub: { q: say(text('Which ones?', 'Welche?', 'Какви?')) },
        },
        other('select_value', text('What do you eat?', 'Was essen Sie?', 'Какво ядете?'), {
          multiselect: true,
          values: [
            text('Everything', 'Alles', 'Всичко'),
            text('No meat', 'Kein Fleisch', 'Без месо'),
            text('No fish', 'Keinen Fisch', 'Без риба'),
            text('No milk', 'Keine Milch', 'Без мляко'),
            text('No gluten', 'Kein Gluten', 'Без глутен'),
            text('No sugar', 'Keinen Zucker', 'Без захар'),
            text('No nuts', 'Keine Nüsse', 'Без ядки'),
            text('Halal', 'Halal', 'Халал'),
            text('Kosher', 'Koscher', 'Кашер'),
          ].map(say),
        }),
        other(
          'select_doctor',
          text('Which doctor knows you best?', 'Wer behandelt Sie sonst?', 'Кой лекар Ви познава най-добре?'),
          {
            answer_action: 'book_doctor',
          },
        ),
        other(
          'form_select_date',
          text(
            'When were you last in a clinic?',
            'Wann waren Sie zuletzt in einer Klinik?',
            'Кога за последно бяхте в клиника?',
          ),
        ),
        other(
          'form_file_upload',
          text(
            'Please add your latest test results.',
            'Bitte fügen Sie Ihre letzten Befunde hinzu.',
            'Моля, добавете последните си изследвания.',
          ),
        ),
        other('signature', text('Please sign.', 'Bitte unterschreiben Sie.', 'Моля, подпишете се.')),
      ],
    };
  },
};
