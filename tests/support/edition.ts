import { readFile } from 'node:fs/promises';
import type { Page } from '@playwright/test';

const read = (name: string) => readFile(new URL(`../../clinic.example/${name}`, import.meta.url), 'utf8');

/** Opens the application's pages with the files of the sample clinic. `more` is added to the clinic's script. */
export async function useEdition(page: Page, more = ''): Promise<void> {
  const [settings, script, style] = await Promise.all(['config.js', 'clinic.js', 'clinic.css'].map(read));
  await page.route('**/config.js', async (route) => {
    const response = await route.fetch();
    await route.fulfill({ response, body: `${await response.text()}\n${settings}` });
  });
  await page.route('**/m/clinic.js', (route) => route.fulfill({ contentType: 'text/javascript', body: script + more }));
  await page.route('**/m/clinic.css', (route) => route.fulfill({ contentType: 'text/css', body: style }));
}
