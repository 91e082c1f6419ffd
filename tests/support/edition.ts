import { readFile } from 'node:fs/promises';
import type { Page } from '@playwright/test';

const read = (name: string) => readFile(new URL(`../edition/${name}`, import.meta.url), 'utf8');

/** Opens the application's pages as the sample clinic runs them. `more` is added to its script. */
export async function useEdition(page: Page, more = ''): Promise<void> {
  const [settings, script] = await Promise.all([read('config.js'), read('clinic.js')]);
  await page.route('**/config.js', async (route) => {
    const response = await route.fetch();
    await route.fulfill({ response, body: `${await response.text()}\n${settings}` });
  });
  await page.route('**/white/clinic.js', (route) =>
    route.fulfill({ contentType: 'text/javascript', body: script + more }),
  );
}
