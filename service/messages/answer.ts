import { text } from '../demo/texts';
import { newId } from '../world';
import { cardCalled } from './cards';
import type { Card } from './cards/card';
import type { StoredMessage } from './conversation';

/** No program can judge what the demo's patients write: each answer says so. 112 comes first, for those who read no further. */
const arrived = text(
  'In an emergency, call 112 now. Your message has arrived, but a program answers here in place of a doctor.',
  'Im Notfall rufen Sie sofort die 112 an. Ihre Nachricht ist da, aber hier antwortet ein Programm und kein Arzt.',
  'При спешност се обадете веднага на 112. Съобщението Ви пристигна, но тук вместо лекар отговаря програма.',
);

/** What a doctor sends once the patient has written all this: the cards that were asked for, and words to all else. In a group
 *  others would read what is the patient's own. */
export function answersTo(messages: StoredMessage[], isGroupChat = false): Card[] {
  const cards = isGroupChat ? [] : messages.flatMap(({ message }) => cardCalled(message) ?? []);
  if (cards.length === messages.length) return cards;
  return [{ write: ({ say }) => ({ message: say(arrived) }) }, ...cards];
}

/** The same where no doctor is there: it isn't theirs. */
export const byAssistant: Card = {
  write: ({ date, say }) => ({ assistantMessage: { _id: newId(), _date: date, messages: [say(arrived)] } }),
};
