import { text } from '../demo/texts';
import { newId } from '../world';
import { cardCalled } from './cards';
import type { Card } from './cards/card';
import type { StoredMessage } from './conversation';

/** Begins with the emergency number, because some patients read no further. */
const arrived = text(
  'In an emergency, call 112 now. Your message has arrived, but a program answers here in place of a doctor.',
  'Im Notfall rufen Sie sofort die 112 an. Ihre Nachricht ist da, aber hier antwortet ein Programm und kein Arzt.',
  'При спешност се обадете веднага на 112. Съобщението Ви пристигна, но тук вместо лекар отговаря програма.',
);

export function answersTo(messages: StoredMessage[], isGroupChat = false): Card[] {
  // Cards contain the patient's own data, which the others in a group must not see.
  const cards = isGroupChat ? [] : messages.flatMap(({ message }) => cardCalled(message) ?? []);
  if (cards.length === messages.length) return cards;
  return [{ write: ({ say }) => ({ message: say(arrived) }) }, ...cards];
}

/** Reply of the doctor's assistant to messages that the doctor doesn't get, for example because the doctor is away. */
export const byAssistant: Card = {
  write: ({ date, say }) => ({ assistantMessage: { _id: newId(), _date: date, messages: [say(arrived)] } }),
};
