import type { Browser, Page } from '@playwright/test';
import type { NewTestPatient } from '../../service/control/contract';
import { application } from '../support/addresses';
import { Control } from '../support/control';
import { expect, test } from '../support/fixtures';
import { median } from './beside-floor';
import { slowDown } from './old-phone';
import { timeOfSameWork } from './same-work';
import { yearsOfIllness } from './years-of-illness';

/** Longest time for which an old phone may not react, as a multiple of the time for a fixed amount of work. That is 200
 *  ms on a machine that needs 80 ms for the work. */
const FREEZE = 2.5;
/** Highest factor by which four times as many records may lengthen that time. */
const GROWTH = 1.5;
const ROUNDS = 3;
/** Time in milliseconds after which the page is idle again. */
const STEP = 3000;

test.use({ baseURL: application.url, trace: 'off' });

const tab = (page: Page, name: string) => page.locator(`#sectionTabStrip [data-section=${name}]`);
const person = (page: Page, index: number) =>
  page.locator('#tabstrip-profile').getByRole('list', { name: 'Family' }).getByRole('button').nth(index);

/** Steps of a visit, in their order. Those without a name only lead to the next one and aren't measured. */
const journey: [name: string, work: (page: Page) => Promise<unknown>][] = [
  ['a reload', (page) => page.reload()],
  ['', (page) => tab(page, 'messages').click()],
  ['opening a conversation', (page) => page.locator('#tabstrip-messages .thread-row').first().click()],
  ['', (page) => page.locator('#doctor-thread .back').click()],
  ['', (page) => tab(page, 'condition').click()],
  ['the reminders', (page) => page.locator('#tabstrip-condition-view .reminders ion-button').click()],
  ['', (page) => page.locator('#main-reminders-default .back').click()],
  ['', (page) => tab(page, 'profile').click()],
  ['a member of the family', (page) => person(page, 1).click()],
  ['back to oneself', (page) => person(page, 0).click()],
];

declare global {
  interface Window {
    freezes: number[];
  }
}

function noteFreezes(): void {
  window.freezes = [];
  new PerformanceObserver((list) => {
    for (const { duration } of list.getEntries()) window.freezes.push(duration);
  }).observe({ type: 'longtask', buffered: true });
}

/** Resolves with the longest time in each step for which the page didn't react, as the median of some rounds. */
async function longestFreezes(browser: Browser, wishes: NewTestPatient): Promise<Map<string, number>> {
  const control = await Control.start(new URL(application.url).origin, wishes);
  const page = await browser.newPage({ viewport: { width: 1280, height: 800 } });
  await page.addInitScript(noteFreezes);
  await page.goto(control.openAddress('/m/?desktop=1#tabstrip-profile'), { waitUntil: 'commit' });
  await expect(person(page, 1)).toBeVisible();
  await page.waitForTimeout(2 * STEP);
  await slowDown(page);
  const rounds = new Map<string, number[]>();
  for (let round = 0; round < ROUNDS; round++)
    for (const [name, work] of journey) {
      await page.evaluate(() => {
        window.freezes = [];
      });
      await work(page);
      await page.waitForTimeout(STEP);
      const freeze = await page.evaluate(() => Math.max(0, ...window.freezes));
      rounds.set(name, [...(rounds.get(name) ?? []), freeze]);
    }
  await page.close();
  rounds.delete('');
  return new Map([...rounds].map(([name, freezes]) => [name, median(freezes)]));
}

test('ten years of illness on an old phone', async ({ browser }) => {
  test.setTimeout(600_000);
  const sameWork = [timeOfSameWork()];
  const quarter = await longestFreezes(browser, yearsOfIllness(1 / 4));
  sameWork.push(timeOfSameWork());
  const all = await longestFreezes(browser, yearsOfIllness());
  sameWork.push(timeOfSameWork());
  const limit = FREEZE * median(sameWork);
  const rows = [...all].map(([name, freeze]) => ({ name, freeze, growth: freeze / Math.max(1, quarter.get(name)!) }));
  for (const { name, freeze, growth } of rows)
    console.log(
      `years of illness, ${name}: ${freeze.toFixed(0)} ms without an answer, at most ${limit.toFixed(0)}; ${growth.toFixed(1)} times that of a quarter of the records, at most ${GROWTH} times`,
    );
  // Times below half the limit may grow, because nobody notices them.
  const bad = rows.filter(({ freeze, growth }) => freeze > limit || (freeze > limit / 2 && growth > GROWTH));
  expect(bad).toEqual([]);
});
