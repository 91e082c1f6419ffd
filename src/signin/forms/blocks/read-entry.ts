import { format, texts } from '../../../localization';
import { readNumber } from '../../../shell/forms/read-number';
import type { Answers } from './build-answer';
import type { BlockAttributes, BlockName, ChoiceValue, Entries, Entry, FormBlock } from './form-block';
import { dayPattern, readDay, writeDay } from './read-day';

/** Keys of the texts that a form can replace by its own. */
type Word =
  'next' | 'answerQuestion' | 'enterNumber' | 'numberTooSmall' | 'numberTooLarge' | 'enterDateAs' | 'textTooLong';
export type Words = Record<string, string>;

export const say = (words: Words, word: Word): string => words[word] || texts[word];

/** Result of reading an entry: the answer, or the problem with it. */
interface Reading {
  value?: string | number | ChoiceValue[];
  problem?: string;
}

type Read = (typed: string, attributes: BlockAttributes, words: Words) => Reading;

const readText: Read = (typed, { setMaxCharacters, maxCharacters = 0 }, words) =>
  setMaxCharacters && typed.length > maxCharacters
    ? { problem: format(say(words, 'textTooLong'), maxCharacters) }
    : { value: typed };

const readDate: Read = (typed, attributes, words) => {
  const day = readDay(typed, attributes);
  return day
    ? { value: writeDay(day, attributes) }
    : { problem: format(say(words, 'enterDateAs'), dayPattern(attributes)) };
};

const readAmount: Read = (typed, { setMin, min = 0, setMax, max = Number.POSITIVE_INFINITY }, words) => {
  const parts = new Intl.NumberFormat(texts._language).formatToParts(1e6);
  const value = readNumber(typed, parts.find(({ type }) => type === 'group')?.value);
  if (value === undefined) return { problem: say(words, 'enterNumber') };
  if (setMin && value < min) return { problem: format(say(words, 'numberTooSmall'), min) };
  if (setMax && value > max) return { problem: format(say(words, 'numberTooLarge'), max) };
  return { value };
};

const typedIn: Partial<Record<BlockName, Read>> = {
  'short-text': readText,
  'long-text': readText,
  date: readDate,
  number: readAmount,
};

/** Returns whether the block asks a question. Other blocks contain only text. */
export const isQuestion = ({ name, attributes }: FormBlock): boolean =>
  name in typedIn || attributes.choices !== undefined;

/** Parses the content of a field: typed text or chosen values. Returns an empty object if the field is empty. */
export function readEntry({ name, attributes }: FormBlock, entry: Entry | undefined, words: Words = {}): Reading {
  if (typeof entry !== 'string') return entry?.length ? { value: name === 'dropdown' ? entry[0] : entry } : {};
  const typed = entry.trim();
  return typed ? typedIn[name]!(typed, attributes, words) : {};
}

/** Returns the error message if the form can't be sent with this entry. Otherwise returns undefined. */
export function problemOf(block: FormBlock, entry: Entry | undefined, words: Words): string | undefined {
  const { problem, value } = readEntry(block, entry, words);
  const isMissing = block.attributes.required && value === undefined;
  return problem ?? (isMissing ? say(words, 'answerQuestion') : undefined);
}

/** Returns the answers by the id of their question. Questions without an answer are left out. */
export const readAnswers = (questions: FormBlock[], entries: Entries): Answers =>
  Object.fromEntries(
    questions.flatMap((block) => {
      const { value } = readEntry(block, entries[block.id]);
      return value === undefined ? [] : [[block.id, { value }]];
    }),
  );
