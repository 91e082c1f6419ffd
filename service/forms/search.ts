/*
 * Defines a short questionnaire in three languages: what troubles the patient, and how soon help
 * is needed. Neither question depends on the other, so there are no conditions and no ids to keep
 * in step. Unlike the medical history, it sets a `formType` and marks the patient details with
 * `skip`.
 */
import { text } from '../demo/texts';
import { type DemoForm, questionsIn } from './form';

/** Questions before a search at the booking partner. */
export const search: DemoForm = {
  name: text('What are you looking for?', 'Was suchen Sie?', 'Какво търсите?'),
  define(say) {
    const { choose, write } = questionsIn(say);
    return {
      formType: 'typeform',
      patientDetails: { skip: true },
      questions: [
        write(text('What troubles you?', 'Welche Beschwerden haben Sie?', 'От какво се оплаквате?')),
        choose(
          text('How soon do you need somebody?', 'Wie bald brauchen Sie jemanden?', 'Колко скоро Ви трябва лекар?'),
          [
            text('Today', 'Heute', 'Днес'),
            text('This week', 'Diese Woche', 'Тази седмица'),
            text('It can wait', 'Es eilt nicht', 'Може да почака'),
          ],
        ),
      ],
    };
  },
};
