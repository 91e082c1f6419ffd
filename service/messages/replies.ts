/*
 * Chooses the doctor's automatic reply to a message and returns it in the requested language. The
 * kind of message decides first: a payment, then bot data, then the urgent mark. If none of these
 * applies, the first word list that matches the text decides, and after that the attachments. A
 * general question is the last resort, so there is a reply for every message.
 */
import type { ThreadMessage } from '../../src/messages';
import { inLanguage, type Text, text } from '../demo/texts';

const PAID = 2;

/** What a doctor says to messages that hold one of these words. */
const replies: [words: RegExp, reply: Text][] = [
  [
    /thank|dank|благодар/i,
    text('You are welcome. Get well soon!', 'Gern geschehen. Gute Besserung!', 'Моля. Бързо оздравяване!'),
  ],
  [
    /pain|hurt|ache|schmerz|tut weh|бол/i,
    text(
      'I am sorry to hear that. Since when does it hurt, and how strong is it from 1 to 10?',
      'Das tut mir leid. Seit wann tut es weh, und wie stark ist es von 1 bis 10?',
      'Съжалявам да го чуя. Откога Ви боли и колко силно е от 1 до 10?',
    ),
  ],
  [
    /fever|temperature|fieber|temperatur|температура/i,
    text(
      'Please measure your temperature again this evening and drink plenty. Above 39 °C write to me at once.',
      'Bitte messen Sie heute Abend noch einmal und trinken Sie viel. Über 39 °C schreiben Sie mir sofort.',
      'Моля, измерете отново тази вечер и пийте много течности. Над 39 °C ми пишете веднага.',
    ),
  ],
  [
    /blood pressure|blutdruck|кръвно/i,
    text(
      'Thank you for the values. Please go on measuring in the morning, before breakfast.',
      'Danke für die Werte. Bitte messen Sie weiter morgens, vor dem Frühstück.',
      'Благодаря за стойностите. Моля, продължавайте да мерите сутрин, преди закуска.',
    ),
  ],
];

/**
 * Used for messages with at least one image entry, if neither their kind nor their words led to
 * another reply.
 */
const toFiles = text(
  'Thank you, I can see it well. I will write to you as soon as I have looked at it closely.',
  'Danke, man erkennt es gut. Ich schreibe Ihnen, sobald ich es mir genau angesehen habe.',
  'Благодаря, вижда се добре. Ще Ви пиша, щом го разгледам подробно.',
);
const toVoice = text(
  'I have listened to your message. Is it worse in the morning or in the evening?',
  'Ich habe Ihre Nachricht angehört. Ist es morgens oder abends schlimmer?',
  'Изслушах съобщението Ви. По-зле ли е сутрин или вечер?',
);
/**
 * The urgent mark outranks the words, so an urgent message about fever gets this text and not the
 * advice on measuring the temperature.
 */
const toUrgent = text(
  'I am here. If you have trouble breathing or a strong pain in your chest, please call 112 at once.',
  'Ich bin da. Bei Atemnot oder starken Schmerzen in der Brust rufen Sie bitte sofort 112 an.',
  'Тук съм. При задух или силна болка в гърдите се обадете веднага на 112.',
);
const toOther = text(
  'Thank you for writing. Did anything change since last week?',
  'Danke für Ihre Nachricht. Hat sich seit letzter Woche etwas verändert?',
  'Благодаря за съобщението. Има ли промяна от миналата седмица?',
);

const toPayment = text(
  'Thank you, the payment has arrived. What can I do for you?',
  'Danke, die Zahlung ist da. Was kann ich für Sie tun?',
  'Благодаря, плащането пристигна. С какво мога да помогна?',
);
const toDecline = text(
  'That is all right. Write to me whenever you need me.',
  'Das ist in Ordnung. Schreiben Sie mir, wann immer Sie mich brauchen.',
  'Няма проблем. Пишете ми, когато имате нужда.',
);

const toSummary = text(
  'Thank you for the test. With these answers I can help you more quickly.',
  'Danke für den Test. Mit diesen Antworten kann ich Ihnen schneller helfen.',
  'Благодаря за теста. С тези отговори мога да Ви помогна по-бързо.',
);

/** What fits a message whatever its text says. */
function replyToKind({ botData, paymentMessage, isUrgent }: ThreadMessage): Text | undefined {
  // Every status other than paid counts as declined here, including a payment that has no status
  // yet.
  if (paymentMessage) return paymentMessage.status === PAID ? toPayment : toDecline;
  if (botData) return toSummary;
  // Without a match the function ends with undefined, which lets the caller go on to the words and
  // attachments.
  if (isUrgent) return toUrgent;
}

/**
 * The text comes back in the language that the caller passes, whatever language the matching word
 * was in, because each pattern mixes English, German and Bulgarian.
 */
export function replyTo(stored: ThreadMessage, language: string): string {
  const { message = '', images, audio } = stored;
  // The order of the list decides if several patterns match: "Thank you, the pain is gone" gets
  // the answer to thanks, not the question about pain. The patterns also match inside words, so
  // "Kopfschmerzen" is found by "schmerz". They have no global flag, so testing them again starts
  // from the beginning each time.
  const fitting = replies.find(([words]) => words.test(message))?.[1];
  // An empty list of images has length 0 and falls through to the voice check. A message with both
  // images and audio gets the reply to files.
  const reply = replyToKind(stored) ?? fitting ?? (images?.length ? toFiles : audio ? toVoice : toOther);
  return inLanguage(reply, language);
}
