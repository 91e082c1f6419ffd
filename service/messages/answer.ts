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

/** Whoever asks for a call or a visit in earnest must not wait for one. */
const byWord = (word: Text) =>
  text(
    `The demo has an example of “${word.en}”: write just this word to see it.`,
    `Zu „${word.de}“ hat die Demo ein Beispiel: Schreiben Sie nur dieses Wort, um es zu sehen.`,
    `За „${word.bg}“ демото има пример: напишете само тази дума, за да го видите.`,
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
