/*
 * Measures screens of patients with very long records: how long they take to open compared with
 * their floor, and how quickly an answer to a reminder shows. Each group sets `illnesses`, from
 * which the `control` fixture creates its patient before the test opens the home page. The pages
 * are slowed down only during the measurements, so that the preparation stays quick.
 */
import type { Page } from '@playwright/test';
import type { NewTestPatient } from '../../service/control/contract';
import { application } from '../support/addresses';
import { Control } from '../support/control';
import { test as base, expect } from '../support/fixtures';
import { besideItsFloor, median, type Opening } from './beside-floor';
import { slowDown } from './old-phone';

const OPENINGS = 9;
/** Highest ratio between the time to open a screen and its floor, the time for the same content as finished HTML. */
const OPENING = 2;
/** Highest number of milliseconds until the answer to a dose is visible. */
const ANSWER = 100;

/**
 * `illnesses` is an option, so a group can set it with `test.use`, and `control` then replaces the
 * shared fixture with one that starts with these records.
 */
const test = base.extend<{ illnesses: NewTestPatient['illnesses'] }>({
  illnesses: [undefined, { option: true }],
  control: async ({ baseURL, illnesses }, use) => {
    await use(await Control.start(new URL(baseURL!).origin, { illnesses }));
  },
});
test.use({ baseURL: application.url, trace: 'off' });

async function slowed<Result>(page: Page, work: () => Promise<Result>): Promise<Result> {
  const release = await slowDown(page);
  const result = await work();
  // Ends the slowdown after each measurement, so the next call starts from full speed again.
  await release();
  return result;
}

async function expectQuick(page: Page, name: string, opening: Opening) {
  const [times, floors]: [number[], number[]] = [[], []];
  for (let round = 0; round < OPENINGS; round++) {
    const [time, floor] = await slowed(page, () => page.evaluate(besideItsFloor, opening));
    times.push(time);
    floors.push(floor);
  }
  // Compares the medians, so that a single slow round hardly counts. With 300 ms against a floor
  // of 200 ms, the ratio is 1.5 and passes.
  const [time, floor] = [median(times), median(floors)];
  const ratio = time / floor;
  console.log(
    `opening ${name}: ${time.toFixed(0)} ms, ${ratio.toFixed(1)} times its floor of ${floor.toFixed(0)} ms, at most ${OPENING} times`,
  );
  expect(ratio).toBeLessThanOrEqual(OPENING);
}

test.describe('years of illness', () => {
  test.use({ illnesses: { active: 100, symptoms: 20 } });

  test('the conditions', async ({ page, openHome }) => {
    test.setTimeout(180_000);
    await openHome(page, { hash: '#tabstrip-condition' });
    await expect(page.locator('#symptomsHolder .list-row')).toHaveCount(20);
    // Goes to another section, because the measurement presses the button that opens the
    // conditions and needs them closed at the start.
    await page.locator('#sectionTabStrip [data-section=search]').click();
    await page.waitForTimeout(2000);
    await expectQuick(page, '100 conditions of 20 symptoms', {
      press: '#sectionTabStrip [data-section=condition]',
      view: '#tabstrip-condition-view',
      sign: '#symptomsHolder .list-row',
      leave: '#sectionTabStrip [data-section=search]',
    });
  });
});

test.describe('years of medicines', () => {
  test.use({ illnesses: { active: 1, medicines: 10, timesADay: 4, days: 365, forgotten: 2 } });

  test('the reminders', async ({ page, openHome }) => {
    test.setTimeout(180_000);
    await openHome(page, { hash: '#tabstrip-condition' });
    const bell = '#tabstrip-condition-view .reminders ion-button';
    await page.locator(bell).click();
    await expect(page.locator('#main-reminders-default button.take').first()).toBeVisible();
    const times: number[] = [];
    // Each round answers another dose, because an answered one loses its button. The patient
    // therefore needs at least nine due doses.
    for (let round = 0; round < OPENINGS; round++) times.push(await slowed(page, () => page.evaluate(timeAnswer)));
    const time = median(times);
    console.log(`an answer to a reminder: ${time.toFixed(0)} ms, at most ${ANSWER} ms`);

    // Closes the reminders, so that the bell can be pressed again for the second measurement.
    await page.locator('#main-reminders-default .back').click();
    await page.waitForTimeout(2000);
    await expectQuick(page, 'the reminders of 10 medicines over a year', {
      press: bell,
      view: '#main-reminders-default',
      sign: '.dose',
      leave: '#main-reminders-default .back',
    });
    // Checked last, so that a slow answer doesn't prevent the measurement of the opening.
    expect(time).toBeLessThanOrEqual(ANSWER);
  });
});

/** Runs in the page. Marks the first due dose as taken, and resolves with the milliseconds until the page shows
 *  that. */
async function timeAnswer(): Promise<number> {
  const doses = () => document.querySelectorAll('#main-reminders-default button.take');
  const before = doses().length;
  const start = performance.now();
  (doses()[0] as HTMLElement).click();
  // Queries again in each frame, because the result of `querySelectorAll` doesn't change with the
  // page. The loop ends once the number of buttons differs from before.
  while (doses().length === before) await new Promise(requestAnimationFrame);
  // Lets the frame with the change be painted before the time is read.
  await new Promise((done) => setTimeout(done));
  return performance.now() - start;
}
