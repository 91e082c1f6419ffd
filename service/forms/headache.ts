/*
 * Defines a questionnaire in three languages whose later questions depend on earlier answers.
 * `define` gets a function `say` that picks one language from a text, and uses it for the
 * questions as well as for the answers named in conditions. A condition finds its question by `id`
 * and holds the wording of an answer, not a code, so it fits only a form built with the same
 * language. The texts above the form are constants so that a choice and the condition on it can't
 * drift apart.
 */
import { text } from '../demo/texts';
import { type DemoForm, questionsIn } from './form';
import { YES, YES_OR_NO } from './words';

export const SLEEP = text('How many hours do you sleep?', 'Wie viele Stunden schlafen Sie?', 'Колко часа спите?');
export const HOW_OFTEN = text(
  'How often did your head ache last month?',
  'Wie oft hatten Sie im letzten Monat Kopfschmerzen?',
  'Колко често Ви болеше главата миналия месец?',
);
const NEVER = text('Never', 'Nie', 'Никога');
/**
 * With `EVERY_DAY`, one of the two answers that open the questions about the pain. "Never" and
 * "Once or twice" leave them closed.
 */
export const EVERY_WEEK = text('Every week', 'Jede Woche', 'Всяка седмица');
const SOMETIMES = text('Once or twice', 'Ein- oder zweimal', 'Един-два пъти');
const EVERY_DAY = text('Every day', 'Jeden Tag', 'Всеки ден');

/** Questionnaire in which some answers lead to further questions. */
export const headache: DemoForm = {
  name: text('Sleep and headaches', 'Schlaf und Kopfschmerzen', 'Сън и главоболие'),
  define(say) {
    const { choose, chooseSome, other, write } = questionsIn(say);
    // True if either of two answers was given. In English this becomes `{ or: [{ id: 'often', eq:
    // 'Every week' }, { id: 'often', eq: 'Every day' }] }`. The question about medicines combines
    // it with "yes" to `takes`, so that a "yes" given earlier no longer counts once `often` is
    // changed to "Never".
    const hasPain = { or: [EVERY_WEEK, EVERY_DAY].map((often) => ({ id: 'often', eq: say(often) })) };
    return {
      patientDetails: { visibleProps: ['dateOfBirth', 'gender', 'occupation'], requiredProps: ['dateOfBirth'] },
      questions: [
        write(SLEEP, { id: 'sleep' }),
        choose(HOW_OFTEN, [NEVER, SOMETIMES, EVERY_WEEK, EVERY_DAY], { id: 'often' }),
        chooseSome(
          text('Where does it hurt?', 'Wo tut es weh?', 'Къде Ви боли?'),
          [
            text('Forehead', 'Stirn', 'Челото'),
            text('One side', 'Eine Seite', 'Едната страна'),
            text('Neck', 'Nacken', 'Тила'),
          ],
          { id: 'where', condition: hasPain },
        ),
        other(
          'select_from_range',
          text('How strong is the pain?', 'Wie stark ist der Schmerz?', 'Колко е силна болката?'),
          {
            id: 'strength',
            condition: hasPain,
            choices: ['1', '2', '3', '4', '5'],
            minText: say(text('Weak', 'Schwach', 'Слаба')),
            maxText: say(text('Unbearable', 'Unerträglich', 'Нетърпима')),
          },
        ),
        choose(
          text('Do you take something for it?', 'Nehmen Sie etwas dagegen?', 'Вземате ли нещо за нея?'),
          YES_OR_NO,
          {
            id: 'takes',
            condition: hasPain,
          },
        ),
        write(text('What, and how often?', 'Was, und wie oft?', 'Какво и колко често?'), {
          condition: { and: [hasPain, { id: 'takes', eq: say(YES_OR_NO[0]!) }] },
        }),
        choose(
          text('Would you like to add something?', 'Möchten Sie etwas hinzufügen?', 'Искате ли да добавите нещо?'),
          YES_OR_NO,
          { id: 'adds' },
        ),
        write(text('What would you like to add?', 'Was möchten Sie hinzufügen?', 'Какво искате да добавите?'), {
          condition: { id: 'adds', eq: say(YES) },
        }),
      ],
    };
  },
};
