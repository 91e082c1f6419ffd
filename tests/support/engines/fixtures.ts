import { writeFile } from 'node:fs/promises';
import { test as base, expect } from '../fixtures';
import type { FirefoxSettings } from './firefox';
import { type EngineName, openTab } from './open-tab';
import type { Tab } from './tab';

export interface Options {
  /** browser engine instead of Chromium */
  engine?: EngineName;
  firefoxSettings?: FirefoxSettings;
}

interface Fixtures {
  /** Page in the project's engine. The test fails if there are errors on its console. */
  tab: Tab;
  /** The browser counts as an iPhone, so the application offers a card for the Wallet. */
  isIPhone: boolean;
}

export const test = base.extend<Options & Fixtures>({
  engine: [undefined, { option: true }],
  firefoxSettings: [undefined, { option: true }],
  isIPhone: ({ engine, isMobile }, use) => use(engine === 'webkit' && isMobile),
  tab: async ({ baseURL, control, engine, firefoxSettings, page, viewport }, use, info) => {
    const errors: string[] = [];
    if (engine) {
      const { tab, end } = await openTab(engine, viewport!, baseURL, firefoxSettings);
      try {
        await use(tab);
        if (info.errors.length) await writeFile(info.outputPath('page.png'), await tab.picture());
        errors.push(...tab.errors);
      } finally {
        await end();
      }
    } else {
      page.on('console', (message) => message.type() === 'error' && errors.push(message.text()));
      page.on('pageerror', (error) => errors.push(String(error)));
      await use(page as Tab);
    }
    // Errors while a page begins or ends aren't noted here, but the page reports them to the service.
    const reports = await control.received('trackClientError');
    expect([...errors, ...reports.map(({ body }) => JSON.stringify(body))], 'the console').toEqual([]);
  },
});

export { expect };
