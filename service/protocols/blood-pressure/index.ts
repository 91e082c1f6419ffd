/*
 * Defines the blood pressure diary, in which patients note measurements and answer a questionnaire
 * about their habits. `defineProtocol` turns the definition into a catalogue entry and the
 * metadata of an installed protocol, and loads each component's script by its id, so `diary` gets
 * `diary.js` and `habits` gets `habits.js`. The diary's action for `complete` names the expression
 * `keep`, which throws the `unlikely` text for implausible values and otherwise returns the entry
 * with a function to call after storing. The scripts read the texts from `locals.current`, and the
 * questionnaire refers to them by placeholders such as `{salt}`.
 */
import { text } from '../../demo/texts';
import { defineProtocol } from '../demo-protocol';
import { sign } from '../sign';
import { habitsForm } from './habits-form';

/**
 * `key` must equal the name of this folder, because `defineProtocol` reads the files there. The
 * ids in `texts` are fixed by their users: `advice` in `diary.js` looks up the result of `state`,
 * so without `high`, `low` or `good` it would return undefined. For example, 128/81 gives `good`
 * and 95/60 gives `low`, but 95/88 gives `high`, because a lower value from 85 is tested first.
 * `often` is both a choice and the condition for asking `why`. The catalogue id uses only the
 * key's first 12 characters, `blood-pressu`, so another key that starts with them would get the
 * same id.
 */
export const bloodPressure = defineProtocol({
  key: 'blood-pressure',
  name: text('Blood pressure diary', 'Blutdruck\u00adtagebuch', 'Дневник за кръвно'),
  shortDescription: text(
    'Measure, note, see the trend',
    'Messen, notieren, Verlauf sehen',
    'Мерете, записвайте, следете',
  ),
  icon: sign('M12 21C5 16 2.5 12.5 2.5 8.5A5 5 0 0 1 12 6a5 5 0 0 1 9.5 2.5C21.5 12.5 19 16 12 21z'),
  color: '#c8453b',
  termsLink: 'terms',
  privacyLink: 'privacy',
  description: text(
    '<p>High blood pressure is rarely felt. Two measurements a day for a week tell your doctor more than one at the practice.</p><h3>What you do</h3><ul><li>Measure in the morning and in the evening, sitting, after five minutes of rest.</li><li>Write down both values. The diary shows the trend.</li></ul><h3>What your doctor does</h3><p>Sees the diary before the next appointment and answers your questions.</p>',
    '<p>Hohen Blutdruck spürt man selten. Zwei Messungen am Tag, eine Woche lang, sagen mehr als eine in der Praxis.</p><h3>Was Sie tun</h3><ul><li>Morgens und abends messen, im Sitzen, nach fünf Minuten Ruhe.</li><li>Beide Werte notieren. Das Tagebuch zeigt den Verlauf.</li></ul><h3>Was Ihre Ärztin tut</h3><p>Sie sieht das Tagebuch vor dem nächsten Termin und beantwortet Ihre Fragen.</p>',
    '<p>Високото кръвно рядко се усеща. Две измервания дневно в продължение на седмица казват повече от едно в кабинета.</p><h3>Какво правите Вие</h3><ul><li>Мерете сутрин и вечер, седнали, след пет минути почивка.</li><li>Записвайте и двете стойности. Дневникът показва промяната.</li></ul><h3>Какво прави лекарят</h3><p>Вижда дневника преди следващия преглед и отговаря на въпросите Ви.</p>',
  ),
  texts: {
    introduction: text(
      'Measure twice a day for a week. Your first entry begins the diary.',
      'Messen Sie eine Woche lang zweimal am Tag. Mit dem ersten Eintrag beginnt das Tagebuch.',
      'Мерете два пъти дневно в продължение на седмица. Първият запис поставя началото.',
    ),
    last: text('Last measurement', 'Letzte Messung', 'Последно измерване'),
    all: text('All measurements', 'Alle Messungen', 'Всички измервания'),
    add: text('Add a measurement', 'Messung eintragen', 'Ново измерване'),
    measured: text('What did you measure?', 'Was haben Sie gemessen?', 'Какво измерихте?'),
    how: text(
      'Sitting, after five minutes of rest.',
      'Im Sitzen, nach fünf Minuten Ruhe.',
      'В седнало положение, след пет минути почивка.',
    ),
    systolic: text('Upper value', 'Oberer Wert', 'Горна стойност'),
    diastolic: text('Lower value', 'Unterer Wert', 'Долна стойност'),
    pulse: text('Pulse', 'Puls', 'Пулс'),
    unlikely: text(
      'These values can hardly be right. Please check them.',
      'Diese Werte können kaum stimmen. Bitte prüfen Sie sie.',
      'Тези стойности едва ли са верни. Моля, проверете ги.',
    ),
    onlyHere: text(
      'Your measurement is in the diary, but not all of it could be added to your vital signs. Please check there.',
      'Ihre Messung steht im Tagebuch, konnte aber nicht ganz in Ihre Vitalwerte übernommen werden. Bitte sehen Sie dort nach.',
      'Измерването е в дневника, но не всичко можа да се добави към жизнените Ви показатели. Моля, проверете там.',
    ),
    note: text('Note', 'Notiz', 'Бележка'),
    next: text('Next', 'Weiter', 'Напред'),
    save: text('Save', 'Speichern', 'Запазване'),
    good: text('Fine for a measurement at home.', 'Für eine Messung zu Hause in Ordnung.', 'Добре за измерване вкъщи.'),
    high: text(
      'Higher than it should be. Measure again after a rest, and write to your doctor if it stays. If the upper value stays above 180 or the lower one above 110, call 112.',
      'Höher, als es sein sollte. Messen Sie nach einer Pause noch einmal und schreiben Sie Ihrer Ärztin, wenn es so bleibt. Bleibt der obere Wert über 180 oder der untere über 110, rufen Sie die 112 an.',
      'По-високо от нормалното. Измерете отново след почивка и пишете на лекаря си, ако се задържи. Ако горната стойност остане над 180 или долната над 110, обадете се на 112.',
    ),
    low: text(
      'Rather low. Drink something and rest. If you feel faint, or the upper value stays below 90, call 112.',
      'Eher niedrig. Trinken Sie etwas und ruhen Sie sich aus. Wird Ihnen schwach oder bleibt der obere Wert unter 90, rufen Sie die 112 an.',
      'По-скоро ниско. Пийнете нещо и си починете. Ако Ви прилошее или горната стойност остане под 90, обадете се на 112.',
    ),
    habits: text('Your habits', 'Ihre Gewohnheiten', 'Вашите навици'),
    habitsWhy: text(
      'What you eat and do helps your medicine, but doesn’t take its place.',
      'Was Sie essen und tun, hilft Ihrem Medikament, ersetzt es aber nicht.',
      'Това, което ядете и правите, помага на лекарството, но не го замества.',
    ),
    habitsStart: text('Answer four questions', 'Vier Fragen beantworten', 'Отговорете на четири въпроса'),
    habitsShow: text('See your answers', 'Ihre Antworten ansehen', 'Вижте отговорите си'),
    salt: text('How often do you salt your food?', 'Wie oft salzen Sie nach?', 'Колко често досолявате храната?'),
    stress: text('How often are you under stress?', 'Wie oft haben Sie Stress?', 'Колко често сте под напрежение?'),
    rarely: text('Rarely', 'Selten', 'Рядко'),
    sometimes: text('Sometimes', 'Manchmal', 'Понякога'),
    often: text('Often', 'Oft', 'Често'),
    why: text('What is behind it?', 'Was steckt dahinter?', 'На какво се дължи?'),
    sport: text('How do you exercise?', 'Wie bewegen Sie sich?', 'Как се движите?'),
    team: text('Your specialists', 'Ihre Spezialisten', 'Вашите специалисти'),
  },
  components: [
    { componentId: 'diary', meta: { actions: [{ type: 'expression', event: 'complete', expression: 'keep' }] } },
    { componentId: 'habits', meta: { forms: [habitsForm], actions: [{ type: 'copy', event: 'complete' }] } },
    { componentId: 'team' },
  ],
});
