import type { Page } from '@playwright/test';
import type { NewTestPatient } from '../../service/control/contract';
import { application } from '../support/addresses';
import { Control } from '../support/control';
import { test as base, expect } from '../support/fixtures';

/** milliseconds in which the page may answer nothing, on a phone of a quarter of this computer's speed */
const FREEZE = 200;
/** what four times the data may cost */
const GROWTH = 1.5;
const ROUNDS = 3;

const years = { active: 100, symptoms: 20, medicines: 40, timesADay: 4, forgotten: 2 };
const patients: Record<string, NewTestPatient> = {
  'ten years': { conversations: 300, illnesses: { ...years, days: 1095 } },
  'a quarter of them': { conversations: 75, illnesses: { ...years, active: 25, medicines: 10, days: 1095 } },
};

const test = base.extend<{ wishes: NewTestPatient }>({
  wishes: [{}, { option: true }],
  control: async ({ baseURL, wishes }, use) => {
    await use(await Control.start(new URL(baseURL!).origin, wishes));
  },
});
test.use({ baseURL: application.url, trace: 'off' });

type Journey = [name: string, work: (page: Page) => Promise<unknown>][];

const tab = (page: Page, name: string) => page.locator(`#sectionTabStrip [data-section=${name}]`);
const person = (page: Page, index: number) =>
  page.locator('#tabstrip-profile').getByRole('list', { name: 'Family' }).getByRole('button').nth(index);

const journey: Journey = [
  ['a reload', (page) => page.reload()],
  ['the list of conversations', (page) => tab(page, 'messages').click()],
  ['a conversation', (page) => page.locator('#tabstrip-messages .thread-row').first().click()],
  ['back to the list', (page) => page.locator('#doctor-thread .back').click()],
  ['the conditions', (page) => tab(page, 'condition').click()],
  ['the reminders', (page) => page.locator('#tabstrip-condition-view .reminders ion-button').click()],
  ['a dose', (page) => page.locator('#main-reminders-default button.take').first().click()],
  ['back to the conditions', (page) => page.locator('#main-reminders-default .back').click()],
  ['the profile', (page) => tab(page, 'profile').click()],
  ['a member of the family', (page) => person(page, 1).click()],
  ['back to oneself', (page) => person(page, 0).click()],
];

/** The longest time in which the page did one thing only. */
async function longestFreeze(page: Page, work: (page: Page) => Promise<unknown>): Promise<number> {
  await page.evaluate(() => Object.assign(window, { freezes: [] }));
  await work(page);
  await page.waitForTimeout(4000);
  return page.evaluate(() => Math.max(0, ...(window as unknown as { freezes: number[] }).freezes));
}

const freezes = new Map<string, number[]>();

for (const [name, wishes] of Object.entries(patients))
  test.describe(name, () => {
    test.use({ wishes });

    test('of illness on an old phone', async ({ page, openHome }) => {
      test.setTimeout(600_000);
      await page.addInitScript(() => {
        const freezes: number[] = [];
        Object.assign(window, { freezes });
        new PerformanceObserver((list) => {
          for (const { duration } of list.getEntries())
            (window as unknown as { freezes: number[] }).freezes.push(duration);
        }).observe({ type: 'longtask', buffered: true });
      });
      await openHome(page, { hash: '#tabstrip-profile' });
      await expect(person(page, 1)).toBeVisible();
      await page.waitForTimeout(5000);
      const browser = await page.context().newCDPSession(page);
      await browser.send('Emulation.setCPUThrottlingRate', { rate: 4 });
      for (let round = 0; round < ROUNDS; round++)
        for (const [step, work] of journey) {
          const freeze = await longestFreeze(page, work);
          console.log(`${name}, ${step}: ${freeze} ms`);
          freezes.set(`${name}, ${step}`, [...(freezes.get(`${name}, ${step}`) ?? []), freeze]);
        }
    });
  });
