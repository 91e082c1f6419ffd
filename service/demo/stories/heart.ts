import { answeredQuestionnaire, summaryOf } from '../../messages/cards/forms';
import { voiceOf } from '../../messages/voice';
import { answered, type Day, iSend, me, sends, they } from './story';

/** Conversation about high blood pressure, which has been treated for two months. */
export const heart: Day[] = [
  {
    ago: 62,
    lines: [
      sends('assistant'),
      iSend(({ patient }) => ({ botData: summaryOf(patient) })),
      sends('consultationPaid'),
      me(
        'Hello Dr Weber, my blood pressure was 158 to 96 at the pharmacy. Should I be worried?',
        'Guten Tag Frau Dr. Weber, in der Apotheke war mein Blutdruck 158 zu 96. Muss ich mir Sorgen machen?',
        'Здравейте, д-р Вебер, в аптеката кръвното ми беше 158 на 96. Трябва ли да се притеснявам?',
      ),
      they(
        'One high value is no reason to worry. Please measure every second morning for two weeks, sitting, after five quiet minutes.',
        'Ein einzelner hoher Wert ist kein Grund zur Sorge. Bitte messen Sie zwei Wochen lang jeden zweiten Morgen, im Sitzen und nach fünf ruhigen Minuten.',
        'Една висока стойност не е повод за тревога. Моля, две седмици мерете през ден сутрин, седнала, след пет спокойни минути.',
      ),
      sends('apps'),
    ],
  },
  {
    ago: 48,
    hour: 18,
    lines: [
      answered(sends('questionnaire')),
      iSend(answeredQuestionnaire),
      sends('documents'),
      they(
        'Your kidneys are fine, sugar and cholesterol are at their limits. With ramipril the pressure should come down.',
        'Die Nieren sind in Ordnung, Zucker und Cholesterin an der Grenze. Mit Ramipril sollte der Druck sinken.',
        'Бъбреците са наред, захарта и холестеролът са на границата. С рамиприл налягането трябва да спадне.',
      ),
      sends('changedPrescription'),
    ],
  },
  {
    ago: 20,
    hour: 16,
    lines: [
      sends('call', { callConnected: true }),
      sends('callEnd'),
      they(
        'It was good to talk to you. As discussed: go on with one tablet in the morning.',
        'Schön, dass wir gesprochen haben. Wie vereinbart: weiter morgens eine Tablette.',
        'Радвам се, че поговорихме. Както се уговорихме: продължавайте с по една таблетка сутрин.',
      ),
    ],
  },
  {
    ago: 5,
    hour: 7,
    lines: [
      iSend(({ patient }) => ({ audio: voiceOf(patient, 'patient') })),
      iSend(({ say }) => ({
        isUrgent: true,
        message: say({
          en: 'The cough doesn’t stop. Can it come from the tablets?',
          de: 'Der Husten hört nicht auf. Kann er von den Tabletten kommen?',
          bg: 'Кашлицата не спира. Може ли да е от таблетките?',
        }),
      })),
      sends('voice'),
      they(
        'A dry cough can come from ramipril. Please stop it today; I have chosen another tablet for you.',
        'Ein trockener Husten kann von Ramipril kommen. Bitte setzen Sie es heute ab, ich habe eine andere Tablette für Sie ausgesucht.',
        'Сухата кашлица може да е от рамиприла. Моля, спрете го днес; избрах Ви друга таблетка.',
      ),
      sends('prescription'),
    ],
  },
  {
    ago: 0,
    lines: [
      me(
        'Good morning, I have measured my blood pressure every second day, as you asked.',
        'Guten Morgen, ich habe wie besprochen jeden zweiten Tag den Blutdruck gemessen.',
        'Добро утро, меря кръвното си през ден, както ме помолихте.',
      ),
      they(
        'Thank you, that helps a lot. Did the headaches get better?',
        'Danke, das hilft sehr. Sind die Kopfschmerzen besser geworden?',
        'Благодаря, това много помага. По-леко ли е главоболието?',
      ),
      me('Yes, only once last week.', 'Ja, letzte Woche nur einmal.', 'Да, миналата седмица само веднъж.'),
      they(
        'Your blood pressure log looks good. Please keep measuring in the morning.',
        'Ihre Blutdruckwerte sehen gut aus. Bitte messen Sie weiter morgens.',
        'Стойностите Ви изглеждат добре. Моля, продължавайте да мерите сутрин.',
      ),
    ],
  },
];
