/*
 * Collects the texts for the menu in one language, limited to those that its items name and a few
 * fixed ones.
 */
import type { MenuData, MenuItem } from '../../src/menu/menu-data';

const ALWAYS = ['hello', 'logout', 'customMenuAccount'];

async function readTexts(language: string): Promise<Record<string, string>> {
  const files = ['common', 'messages', 'records'].map(
    async (name) => (await import(`../../src/localization/texts/${name}/${language}.ts`)).default,
  );
  // If two files have the same key, the later one in the list above wins.
  return Object.assign({}, ...(await Promise.all(files)));
}

/** Returns the texts that the menu items use. Texts that are missing in this language are in English. */
export async function menuTexts(lists: MenuData['componentsBuildData'], language: string): Promise<MenuData['locals']> {
  const texts = { ...(await readTexts('en')), ...(await readTexts(language)) };
  const named = Object.values(lists)
    .flat()
    .flatMap(({ textKey, labelKey }: MenuItem) => [textKey, labelKey]);
  // Items may lack either key. A key without a text even in English gets an empty one.
  const keys = [...ALWAYS, ...named].filter((key) => key !== undefined);
  return Object.fromEntries(keys.map((key) => [key, texts[key] ?? '']));
}
