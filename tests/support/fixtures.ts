import { test as base, expect, type Page } from '@playwright/test';
import type { TestPatient } from '../../service/control/contract';
import { Control } from './control';

interface HomeOptions {
  /** language of the pages, when it isn't that of the patient */
  language?: string;
  /** desktop edition or phone edition; by the size of the project's window unless said otherwise */
  desktop?: boolean;
  /** of the page's address, such as "#tabstrip-profile" */
  hash?: string;
}

interface Fixtures {
  /** language of the patient's records and pages: `test.use({ patientLanguage: 'de' })` */
  patientLanguage: string;
  /** steers the service for this test's patient */
  control: Control;
  patient: TestPatient;
  /** Opens the home page as this test's patient. */
  openHome(page: Page, options?: HomeOptions): Promise<void>;
}

export const test = base.extend<Fixtures>({
  patientLanguage: ['en', { option: true }],
  control: async ({ baseURL, patientLanguage }, use) => {
    await use(await Control.start(new URL(baseURL!).origin, { language: patientLanguage }));
  },
  patient: async ({ control }, use) => {
    await use(control.patient);
  },
  openHome: async ({ control, isMobile }, use) => {
    await use(async (page, { language, desktop = !isMobile, hash = '' } = {}) => {
      if (language) await control.change({ language });
      const target = `/m/${desktop ? '?desktop=1' : ''}${hash}`;
      await page.goto(control.openAddress(target), { waitUntil: 'commit' });
      await page.waitForURL((url) => url.pathname === '/m/');
    });
  },
});

export { expect };
