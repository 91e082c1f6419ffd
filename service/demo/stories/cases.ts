/*
 * Scripts short conversations as data: a question that waits, a case with a doctor, notices from
 * the service and an old check-up. Nothing is written when the module loads, because each line
 * holds a function that `tell` calls later with the scene, which is when the patient's language is
 * applied. Days have to be listed from the oldest to the newest, since `tell` keeps the given
 * order and doesn't sort.
 */
import { filesOf } from '../../messages/cards/documents';
import { type Day, iSend, me, sends, they } from './story';

/** Case that still waits for a doctor. */
export const waitingCase: Day[] = [
  {
    ago: 3,
    lines: [
      iSend(({ say }) => ({
        isVemoraRequest: true,
        message: say({
          en: 'For two weeks my left hand has been tingling in the morning.',
          de: 'Seit zwei Wochen kribbelt morgens meine linke Hand.',
          bg: 'От две седмици сутрин ми изтръпва лявата ръка.',
        }),
      })),
    ],
  },
];

/**
 * Case that a doctor has answered, up to the offer of a paid service. The question uses `iSend`
 * instead of `me`, because the request flag and the picture belong in the same message as the
 * text. No hour is given, so the last line of a day is at 8:00 and the others are seven minutes
 * apart before it: the four lines of the first day fall at 7:39, 7:46, 7:53 and 8:00.
 */
export const takenCase: Day[] = [
  {
    ago: 12,
    lines: [
      iSend((scene) => ({
        isVemoraRequest: true,
        images: filesOf(scene, 'IMG_20480.jpg'),
        message: scene.say({
          en: 'What is this rash, and is it catching?',
          de: 'Was ist das für ein Ausschlag, und ist er ansteckend?',
          bg: 'Какъв е този обрив и заразен ли е?',
        }),
      })),
      sends('taken'),
      they(
        'Hello, I have your picture before me. It doesn’t look catching. Have you used a new soap or cream?',
        'Guten Tag, Ihr Bild liegt vor mir. Ansteckend sieht es nicht aus. Haben Sie eine neue Seife oder Creme benutzt?',
        'Здравейте, снимката Ви е пред мен. Не изглежда заразно. Използвали ли сте нов сапун или крем?',
      ),
      me('Yes, a new hand cream.', 'Ja, eine neue Handcreme.', 'Да, нов крем за ръце.'),
    ],
  },
  {
    ago: 11,
    lines: [
      sends('recordedCall'),
      sends('callEnd'),
      they(
        'That is probably the reason. I can follow it up for four weeks, if you like.',
        'Daran liegt es wahrscheinlich. Wenn Sie möchten, begleite ich das vier Wochen lang.',
        'Вероятно това е причината. Ако желаете, мога да го проследя четири седмици.',
      ),
      sends('paidService'),
    ],
  },
];

/** Messages from the service itself. */
export const support: Day[] = [
  { ago: 40, lines: [sends('notice')] },
  { ago: 16, lines: [sends('campaign'), sends('subscription')] },
  { ago: 8, lines: [sends('cardPaid')] },
];

/** Conversation in which nothing was written since a check-up months ago. */
export const checkUp: Day[] = [
  {
    ago: 120,
    lines: [
      me(
        'Thank you for the check-up. When should I come again?',
        'Danke für die Untersuchung. Wann soll ich wiederkommen?',
        'Благодаря за прегледа. Кога да дойда пак?',
      ),
      they(
        'In a year, or as soon as something is wrong.',
        'In einem Jahr, oder sobald etwas nicht stimmt.',
        'След година или щом нещо не е наред.',
      ),
    ],
  },
];
