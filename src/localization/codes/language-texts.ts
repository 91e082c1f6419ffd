import { texts } from '../texts';

const ONE_LINE = /(?:^|,\s*)([a-z]{2}):\s?/gi;
const SEVERAL_LINES = /(?:^|\n)([a-z]{2}):\s?/gi;

/** The server sends names in several languages as one text: "en: Heart, bg: Сърце", or each on a line of its own.
 *  Answers them by language, and nothing for a plain text. */
function splitLanguages(value: string): Record<string, string> | undefined {
  const text = value.trim();
  const hasLines = text.includes('\n');
  const starts = [...text.matchAll(hasLines ? SEVERAL_LINES : ONE_LINE)];
  if (!starts.length) return;
  return Object.fromEntries(
    starts.map((start, index) => {
      const next = starts[index + 1];
      const part = text.slice(start.index + start[0].length, next?.index);
      // A comma may stand before the next line.
      return [start[1], hasLines && next ? part.trimEnd().replace(/\s?,$/, '') : part];
    }),
  );
}

type MaybeText = string | null | undefined;

/** The text in a language, else in English, else in the first language that it has. What an edition brings may be no text, and
 *  counts as an empty one. */
export function getLanguageText<T extends MaybeText>(text: T, language: string = texts._language): T | string {
  if (text && typeof text !== 'string') {
    reportError(new TypeError('This is no text. One in several languages is written as "en: Heart, de: Herz".'));
    return '';
  }
  const byLanguage = text && splitLanguages(text);
  if (!byLanguage) return text;
  return byLanguage[language] || byLanguage.en || (Object.values(byLanguage)[0] ?? '').trim();
}

/** The text in exactly this language; false for a plain text, which has none. */
export function getStrictLanguageText(text: MaybeText, language: string): MaybeText | false {
  if (!text) return text;
  const byLanguage = splitLanguages(text);
  return byLanguage ? byLanguage[language] : false;
}

/** Puts the texts into `out` by language. False: the text is a plain one. */
export function buildLanguageTexts(text: string, out: Record<string, string>): boolean {
  const byLanguage = splitLanguages(text);
  Object.assign(out, byLanguage);
  return Boolean(byLanguage);
}
