import { type Text, text } from '../demo/texts';
import { newId } from '../world';
import { cardCalled, namedIn } from './cards';
import type { Card } from './cards/card';
import type { StoredMessage } from './conversation';

/** Nobody reads what the demo's patients write, and no program can judge it: each answer says so, and names 112. */
const arrived = text(
  'Thank you, your message has arrived. A program answers here in place of a doctor: in an emergency, call 112 first.',
  'Danke, Ihre Nachricht ist da. Hier antwortet ein Programm und kein Arzt: Im Notfall rufen Sie zuerst die 112 an.',
  'Благодаря, съобщението Ви пристигна. Тук вместо лекар отговаря програма: при спешност първо се обадете на 112.',
);

const byWord = (word: Text) =>
  text(
    `Write “${word.en}” alone, and it comes.`,
    `Schreiben Sie „${word.de}“ allein, dann kommt es.`,
    `Напишете само „${word.bg}“ и ще го получите.`,
  );

/** What a doctor sends once the patient has written all this: the cards that were asked for, and words to all else. */
export function answersTo(messages: StoredMessage[]): Card[] {
  const cards = messages.flatMap(({ message }) => cardCalled(message) ?? []);
  if (cards.length === messages.length) return cards;
  const word = namedIn(messages.map(({ message }) => message).join('\n'));
  const lines = word && !cards.length ? [arrived, byWord(word)] : [arrived];
  return [{ write: ({ say }) => ({ message: lines.map(say).join(' ') }) }, ...cards];
}

/** The same where no doctor is there: it isn't theirs. */
export const byAssistant: Card = {
  write: ({ date, say }) => ({ assistantMessage: { _id: newId(), _date: date, messages: [say(arrived)] } }),
};
