/*
 * Defines the questionnaire that patients fill in before a visit: their contact details, the
 * consent to the clinic's terms and a few questions. `define` translates the consent texts itself
 * with `say`, and leaves the questions to the helpers, which apply the same `say`.
 */
import { text } from '../demo/texts';
import { type DemoForm, questionsIn } from './form';

/** Questionnaire with three questions and the clinic's terms. */
export const beforeVisit: DemoForm = {
  name: text('Before your visit', 'Vor Ihrem Besuch', 'Преди посещението'),
  // `confirmShort` and `confirmLink` are two halves of one sentence. The German verb is split
  // between them, as in "Ich stimme den" and "Bedingungen der Praxis zu", so neither half can be
  // translated alone. The visible details are also the required ones; a field added to one list
  // usually needs a decision about the other.
  define(say) {
    // Both helpers are bound to this call's `say`, so they take texts in all languages and return
    // questions in one.
    const { choose, write } = questionsIn(say);
    return {
      patientDetails: {
        visibleProps: ['firstName', 'lastName', 'phoneNumber'],
        requiredProps: ['firstName', 'lastName', 'phoneNumber'],
        confirmShort: say(text('I agree to the', 'Ich stimme den', 'Приемам')),
        confirmLink: say(text('terms of the clinic', 'Bedingungen der Praxis zu', 'условията на клиниката')),
        confirmationText: say(
          text(
            'Your answers go to the doctor who asked for them, and to nobody else.\n\nThey become part of your medical file. You can ask for a copy or for their deletion at any time.',
            'Ihre Antworten gehen an die Ärztin oder den Arzt, die danach gefragt haben, und an niemanden sonst.\n\nSie werden Teil Ihrer Akte. Sie können jederzeit eine Kopie oder ihre Löschung verlangen.',
            'Отговорите Ви отиват при лекаря, който ги е поискал, и при никого другиго.\n\nТе стават част от медицинското Ви досие. Винаги можете да поискате копие или изтриването им.',
          ),
        ),
      },
      questions: [
        write(text('What brings you to us?', 'Was führt Sie zu uns?', 'Какво Ви води при нас?')),
        choose(text('Since when?', 'Seit wann?', 'Откога?'), [
          text('Today', 'Heute', 'Днес'),
          text('A few days', 'Einige Tage', 'Няколко дни'),
          text('A few weeks', 'Einige Wochen', 'Няколко седмици'),
          text('Longer', 'Länger', 'Отдавна'),
        ]),
        write(
          text(
            'Which medicines do you take at the moment?',
            'Welche Medikamente nehmen Sie zurzeit?',
            'Какви лекарства вземате в момента?',
          ),
        ),
      ],
    };
  },
};
