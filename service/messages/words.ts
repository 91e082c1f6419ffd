import type { Text } from '../demo/texts';

/** Many leave the apostrophe out, so lists of words have none: "cant". */
export const withoutApostrophes = (message: string): string => message.replace(/['’]/g, '');

/** Whether one of these words begins somewhere, whatever the language of the message. */
export const holds = (message: string, words: Text): boolean =>
  new RegExp(`(?<!\\p{L})(${Object.values(words).join('|')})`, 'iu').test(withoutApostrophes(message));

/** The parts of a message that stand for themselves. */
export const clausesOf = (message: string): string[] => message.split(/[.!?,;:\n]+/);

const commonWords = {
  en: /(?<!\p{L})(the|and|my|is|it|you|i|can|please)(?!\p{L})/iu,
  de: /(?<!\p{L})(und|ist|ich|mir|mein\p{L}*|nicht|das|sie|bitte|habe|ohne|mich|wir|bis|für|schön\p{L}*)(?!\p{L})/iu,
  bg: /\p{Script=Cyrillic}/u,
};

/** Patients write in their own language, whatever that of their pages. `known` counts when the message doesn't tell. */
export function languageOf(message: string, known: string): string {
  const fitting = Object.entries(commonWords).filter(([, words]) => words.test(message));
  return fitting.length === 1 ? fitting[0]![0] : known;
}
