import { askScript } from '../../toolkit/ask-script';
import { texts } from '../texts';
import { type CodeItem, type CodeLists, codeLists } from './code-lists';
import { buildLanguageTexts, getLanguageText, getStrictLanguageText } from './language-texts';

type Codes = string | number | (string | number)[] | null | undefined;

/** Turns the codes that records carry into words of the page's language. */
export const nomenclature = {
  ...codeLists,
  /** the server's lists have replaced the built-in ones */
  initializedFromServer: false,

  /** The words of one code, of several, or of a text such as "1, 2". The default answers only for no code at all:
   *  an unknown one has no words. */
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

/** Offers only the countries in which the service works. */
const customizeNomenclature: Hook = (lists) => {
  lists.locationCountry = lists.locationCountry.filter(({ value }) => value === 'bg' || value === 'gb');
};

/** Adjusts the lists once, before anybody reads them. An edition brings its hooks as globals: one adds lists, the other
 *  takes the place of our own. */
export function adjustNomenclature(
  page = globalThis as { extendNomenclature?: Hook; customizeNomenclature?: Hook },
): void {
  askScript(() => page.extendNomenclature?.(nomenclature));
  askScript(
    () => (page.customizeNomenclature ?? customizeNomenclature)(nomenclature),
    () => customizeNomenclature(nomenclature),
  );
}
