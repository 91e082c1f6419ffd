import { readFile } from 'node:fs/promises';
import { inLanguage } from '../demo/texts';
import { escaped } from './document';
import { siteTexts } from './site-texts';

/** Returns a page of the site in one language. Its placeholders are replaced by texts, or by the HTML in `parts`. */
export async function fillPage(file: string, language: string, parts: Record<string, string> = {}): Promise<string> {
  const page = await readFile(new URL(file, import.meta.url), 'utf8');
  return page
    .replace('lang="en"', `lang="${language}"`)
    .replace(/%([a-z]+)%/gi, (_all, name: string) => parts[name] ?? escaped(inLanguage(siteTexts[name]!, language)));
}
