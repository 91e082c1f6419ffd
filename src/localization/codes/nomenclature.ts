import { askScript } from '../../toolkit/ask-script';
import { texts } from '../texts';
import { type CodeItem, type CodeLists, codeLists } from './code-lists';
import { buildLanguageTexts, getLanguageText, getStrictLanguageText } from './language-texts';

type Codes = string | number | (string | number)[] | null | undefined;

/** Code lists with functions that translate the codes in records into the page's language. */
export const nomenclature = {
  ...codeLists,
  /** true once the server's lists have replaced the built-in ones */
  initializedFromServer: false,

  /** Returns the text for one code, for several codes, or for a list such as "1, 2". */
  getText(list: keyof CodeLists, values: Codes, defaultText = '', table: object = texts): string {
    if (!values || (Array.isArray(values) && !values.length)) return defaultText;
    const codes = Array.isArray(values) ? values : String(values).split(', ');
    const items: CodeItem[] = nomenclature[list] ?? [];
    return codes
      .map((code) => items.find((item) => String(item.value) === String(code)))
      .map((item) => item && (item.text || (table as Record<string, string>)[item.key ?? '']))
      .filter(Boolean)
      .join(', ');
  },

  getSpecialtyByValue: (value: string | number): CodeItem | undefined =>
    nomenclature.specialty.find((item) => item.value === value),

  getLanguageText,
  getStrictLanguageText,
  buildLanguageTexts,
};

type Hook = (lists: CodeLists) => void;

/** Default hook: offers only the countries in which the service works. */
const customizeNomenclature: Hook = (lists) => {
  lists.locationCountry = lists.locationCountry.filter(({ value }) => value === 'bg' || value === 'gb');
};

/** Lets a clinic's script change the code lists. Must be called before anybody reads them. */
export function adjustNomenclature(
  page = globalThis as { extendNomenclature?: Hook; customizeNomenclature?: Hook },
): void {
  askScript(() => page.extendNomenclature?.(nomenclature));
  askScript(
    () => (page.customizeNomenclature ?? customizeNomenclature)(nomenclature),
    () => customizeNomenclature(nomenclature),
  );
}
