import { test as base, expect, type Page } from '@playwright/test';
import type { TestPatient } from '../../service/control/contract';
import { Control } from './control';
import { countEachPress } from './quick-presses';
import { holdRoutes } from './routes';

interface HomeOptions {
  /** language of the pages; by default English */
  language?: string;
  /** hash of the page's address, such as "#tabstrip-profile" */
  hash?: string;
}

interface Fixtures {
  /** controls the service for this test's patient */
  control: Control;
  patient: TestPatient;
  /** Opens the home page as this test's patient. */
  openHome(page: Page, options?: HomeOptions): Promise<void>;
}

export const test = base.extend<Fixtures>({
  context: async ({ context }, use) => {
    context.on('page', holdRoutes);
    await context.addInitScript(countEachPress);
    await use(context);
  },
  control: async ({ baseURL }, use) => {
    await use(await Control.start(new URL(baseURL!).origin));
  },
  patient: async ({ control }, use) => {
    await use(control.patient);
  },
  openHome: async ({ control, isMobile }, use) => {
    await use(async (page, { language, hash = '' } = {}) => {
      if (language) await control.change({ language });
      const target = `/m/${isMobile ? '' : '?desktop=1'}${hash}`;
      await page.goto(control.openAddress(target), { waitUntil: 'commit' });
      await page.waitForURL((url) => url.pathname === '/m/');
    });
  },
});

export { expect };
