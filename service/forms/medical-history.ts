/*
 * Defines a questionnaire in three languages that is mostly generated from a list of illnesses.
 * `define` turns each entry into a yes-or-no question and a further question tied to it by an id,
 * then places these pairs between a message at the start and the fixed questions about medicines,
 * operations, vaccinations, smoking and family.
 */
import { type Text, text } from '../demo/texts';
import { type DemoForm, questionsIn } from './form';
import { YES_OR_NO } from './words';

/**
 * Each entry is put after a colon in the question below, so it has to fit that sentence: the
 * German "einen Schlaganfall" gives "Haben oder hatten Sie: einen Schlaganfall?". The position of
 * an entry becomes part of its question's id, so a new entry in the middle changes the ids of all
 * that follow.
 */
const ILLNESSES: Text[] = [
  text('high blood pressure', 'Bluthochdruck', 'високо кръвно налягане'),
  text('diabetes', 'Diabetes', 'диабет'),
  text('asthma', 'Asthma', 'астма'),
  text('heart disease', 'eine Herzkrankheit', 'сърдечно заболяване'),
  text('a stroke', 'einen Schlaganfall', 'инсулт'),
  text('thyroid disease', 'eine Schilddrüsenkrankheit', 'заболяване на щитовидната жлеза'),
  text('kidney disease', 'eine Nierenkrankheit', 'бъбречно заболяване'),
  text('liver disease', 'eine Leberkrankheit', 'чернодробно заболяване'),
  text('cancer', 'Krebs', 'рак'),
];

/** Long questionnaire, as before a first appointment. Each illness can lead to a further question. */
export const medicalHistory: DemoForm = {
  name: text('Your medical history', 'Ihre Krankengeschichte', 'Вашата медицинска история'),
  define(say) {
    const { choose, chooseSome, other, write } = questionsIn(say);
    const sinceWhen = text(
      'Since when, and how is it treated?',
      'Seit wann, und wie wird es behandelt?',
      'Откога и как се лекува?',
    );
    // `flatMap` joins the pairs into one flat list, which keeps each further question directly
    // behind its illness. Nine entries give 18 questions.
    const illnesses = ILLNESSES.flatMap((illness, index) => {
      // Counts from 0: diabetes, the second entry, gets `illness-1`.
      const id = `illness-${index}`;
      // Fills in all three languages at once, since `say` picks one of them only later.
      const q = text(
        `Do you have, or have you ever had: ${illness.en}?`,
        `Haben oder hatten Sie: ${illness.de}?`,
        `Имате ли, или сте имали: ${illness.bg}?`,
      );
      // The condition uses the same `id` as the question before it, so "yes" to asthma opens only
      // the question about asthma, although the wording of `sinceWhen` is shared by all.
      return [choose(q, YES_OR_NO, { id }), write(sinceWhen, { condition: { id, eq: say(YES_OR_NO[0]!) } })];
    });
    return {
      patientDetails: {},
      questions: [
        other(
          'form_bot_message',
          text(
            'This takes about five minutes. You can stop at any time and go on later.',
            'Das dauert etwa fünf Minuten. Sie können jederzeit aufhören und später weitermachen.',
            'Това отнема около пет минути. Можете да спрете и да продължите по-късно.',
          ),
        ),
        ...illnesses,
        write(text('Which medicines do you take?', 'Welche Medikamente nehmen Sie?', 'Какви лекарства вземате?')),
        write(text('Have you had any operations?', 'Wurden Sie schon operiert?', 'Претърпели ли сте операции?')),
        chooseSome(text('Which vaccinations do you have?', 'Welche Impfungen haben Sie?', 'Какви ваксини имате?'), [
          text('Tetanus', 'Tetanus', 'Тетанус'),
          text('Flu, in the last year', 'Grippe, im letzten Jahr', 'Грип, през последната година'),
          text('Hepatitis B', 'Hepatitis B', 'Хепатит Б'),
        ]),
        choose(text('Do you smoke?', 'Rauchen Sie?', 'Пушите ли?'), YES_OR_NO, { id: 'smokes' }),
        write(text('How many cigarettes a day?', 'Wie viele Zigaretten am Tag?', 'Колко цигари на ден?'), {
          condition: { id: 'smokes', eq: say(YES_OR_NO[0]!) },
        }),
        write(
          text(
            'Which illnesses are in your family?',
            'Welche Krankheiten gibt es in Ihrer Familie?',
            'Какви болести има в семейството Ви?',
          ),
        ),
      ],
    };
  },
};
