/*
 * Supplies the texts and data for a patient with high blood pressure, each text in English, German
 * and Bulgarian. Nothing runs here except the calls of `text`; the cards pick the patient's
 * language when they are written. `renewed` covers patients who already take one of three
 * medicines, and there is no `medicines` list for those who take none of them.
 */
import { text } from '../../demo/texts';
import type { Finding } from './finding';

/**
 * All three medicines in `renewed` share this one value, so a change to the wording changes the
 * dosage of each. A medicine that is taken differently needs a text of its own.
 */
const IN_THE_MORNING = text(
  'one tablet in the morning, with water',
  'morgens eine Tablette mit Wasser',
  'сутрин по една таблетка с вода',
);

/**
 * The three languages must give the same numbers, above all the limit of 180/110 and the emergency
 * number 112 in the plan, because a patient sees only one of them. Line breaks in the plan
 * separate the months and the final warning. `referral.to` must name a specialty for which
 * `colleagueOf` finds an available doctor, or the consent card can't be written. The keys of
 * `renewed` are medicine ids, not display names, and have to match the ids in the patient's
 * record.
 */
export const bloodPressure: Finding = {
  fields: ['cardiology', 'general'],
  name: text('High blood pressure', 'Bluthochdruck', 'Високо кръвно налягане'),
  description: text(
    'Your blood pressure was too high for weeks. You don’t feel that, but your heart and kidneys do: treatment protects them.',
    'Ihr Blutdruck war über Wochen zu hoch. Man spürt das nicht, Herz und Nieren aber schon: Die Behandlung schützt sie.',
    'Кръвното Ви беше твърде високо седмици наред. Човек не го усеща, но сърцето и бъбреците – да: лечението ги пази.',
  ),
  advice: text(
    'Go on measuring in the morning, take a walk in the evening, and use less salt.',
    'Messen Sie weiter morgens, gehen Sie abends spazieren und verwenden Sie weniger Salz.',
    'Продължавайте да мерите сутрин, разхождайте се вечер и използвайте по-малко сол.',
  ),
  followup: text('four weeks', 'vier Wochen', 'четири седмици'),
  plan: {
    name: text('Three months for your blood pressure', 'Drei Monate für Ihren Blutdruck', 'Три месеца за кръвното Ви'),
    description: text(
      'Month 1: measure every second morning, sitting, and note it in the diary. After two weeks a blood test for kidneys and potassium.\nMonth 2: walk for half an hour on three evenings a week, and taste before you salt.\nMonth 3: we see each other.\nWhenever it is above 180/110, rest and measure again. If it stays there, or you feel ill, call 112.',
      'Monat 1: jeden zweiten Morgen im Sitzen messen und ins Tagebuch eintragen. Nach zwei Wochen eine Blutprobe für Nieren und Kalium.\nMonat 2: an drei Abenden in der Woche eine halbe Stunde gehen, und vor dem Salzen probieren.\nMonat 3: Wir sehen uns.\nLiegt er einmal über 180/110, ruhen Sie sich aus und messen Sie noch einmal. Bleibt er dort oder geht es Ihnen schlecht, rufen Sie die 112 an.',
      'Месец 1: мерете през ден сутрин, в седнало положение, и записвайте в дневника. След две седмици кръвно изследване за бъбреците и калия.\nМесец 2: три вечери седмично ходете пеша по половин час и опитвайте, преди да солите.\nМесец 3: виждаме се.\nАко някога е над 180/110, починете си и измерете отново. Ако остане така или не сте добре, обадете се на 112.',
    ),
  },
  referral: {
    to: 'ophthalmology',
    message: text(
      'I would like a colleague to look at the back of your eyes.',
      'Ich möchte Ihren Augenhintergrund untersuchen lassen.',
      'Нека очен лекар прегледа очните Ви дъна.',
    ),
    note: text(
      'High blood pressure shows there first, long before one notices anything.',
      'Bluthochdruck zeigt sich dort zuerst, lange bevor man etwas merkt.',
      'Високото кръвно личи първо там, много преди да се усети нещо.',
    ),
  },
  renewed: { ramipril: IN_THE_MORNING, candesartan: IN_THE_MORNING, amlodipine: IN_THE_MORNING },
  app: 'blood-pressure',
};
