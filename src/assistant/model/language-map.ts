/** A text by language code, or one text for all languages. */
export type LanguageMap = string | Record<string, string>;
