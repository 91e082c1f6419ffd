import { texts } from '../texts';

const ONE_LINE = /(?:^|,\s*)([a-z]{2}):\s?/gi;
const SEVERAL_LINES = /(?:^|\n)([a-z]{2}):\s?/gi;

/** Splits a text such as "en: Heart, bg: Сърце" by language. Returns undefined for a plain text. */
function splitLanguages(value: string): Record<string, string> | undefined {
  const text = value.trim();
  const hasLines = text.includes('\n');
  const starts = [...text.matchAll(hasLines ? SEVERAL_LINES : ONE_LINE)];
  if (!starts.length) return;
  return Object.fromEntries(
    starts.map((start, index) => {
      const next = starts[index + 1];
      const part = text.slice(start.index + start[0].length, next?.index);
      // A comma at the end of a line isn't part of its text.
      return [start[1], hasLines && next ? part.trimEnd().replace(/\s?,$/, '') : part];
    }),
  );
}

type MaybeText = string | null | undefined;

/** Returns the text in the given language, or else in English, or else in the first language. */
export function getLanguageText<T extends MaybeText>(text: T, language: string = texts._language): T | string {
  // A clinic's script may pass a value that isn't a text.
  if (text && typeof text !== 'string') {
    reportError(new TypeError('This is no text. One in several languages is written as "en: Heart, de: Herz".'));
    return '';
  }
  const byLanguage = text && splitLanguages(text);
  if (!byLanguage) return text;
  return byLanguage[language] || byLanguage.en || (Object.values(byLanguage)[0] ?? '').trim();
}

/** Returns the text in exactly this language. Returns false for a plain text, which belongs to no language. */
export function getStrictLanguageText(text: MaybeText, language: string): MaybeText | false {
  if (!text) return text;
  const byLanguage = splitLanguages(text);
  return byLanguage ? byLanguage[language] : false;
}

/** Adds the parts of `text` to `out`, with their languages as keys. For a plain text, adds nothing and returns
 *  false. */
export function buildLanguageTexts(text: string, out: Record<string, string>): boolean {
  const byLanguage = splitLanguages(text);
  Object.assign(out, byLanguage);
  return Boolean(byLanguage);
}
