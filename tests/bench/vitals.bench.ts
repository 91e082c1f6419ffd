/*
 * Measures how long a chart of pulse rates takes to be drawn again on a slowed page. The test puts
 * 2000 readings into the stored profile, then in each round loads the application anew, opens the
 * chart and switches its period. The function that takes the time runs inside the page and watches
 * the canvas itself. The shortest time of the rounds counts, and the time with older readings
 * fetched is printed without a limit.
 */
import { application } from '../support/addresses';
import { expect, test } from '../support/fixtures';
import { slowDown } from './old-phone';

/** Limits in milliseconds, for drawing the first chart and another period. */
const FIRST_CHART = 300;
const OTHER_PERIOD = 100;
const READINGS = 2000;
const ROUNDS = 5;

test.use({ baseURL: application.url, trace: 'off' });

/** Runs in the page. Presses a control and resolves with the milliseconds until the chart is drawn again. */
async function timeUntilDrawn(control: string): Promise<number> {
  const { prototype } = CanvasRenderingContext2D;
  const { clearRect } = prototype;
  let isDrawn = false;
  // Set before the press, so that a drawing within the click itself is noticed too. It stands for
  // every canvas of the page until the original is put back.
  prototype.clearRect = function (...place) {
    isDrawn = true;
    clearRect.apply(this, place);
  };
  const start = performance.now();
  document.querySelector<HTMLElement>(control)!.click();
  while (!isDrawn) await new Promise(requestAnimationFrame);
  prototype.clearRect = clearRect;
  return performance.now() - start;
}

test(`the chart of ${READINGS} readings in a year`, async ({ page, control, openHome }) => {
  test.setTimeout(120_000);
  const [profile] = await control.records('profile');
  // Values run from 60 to 89 and start again. The first reading is 2000 × 4.3 = 8600 hours old,
  // about 358 days, and the last 4.3 hours.
  const oldPulseRates = Array.from({ length: READINGS }, (_, place) => ({
    oldValue: 60 + (place % 30),
    dateChanged: new Date(Date.now() - (READINGS - place) * 4.3 * 3_600_000).toISOString(),
  }));
  await control.changeRecord('profile', profile!._id, { oldPulseRates });
  const times: Record<'first' | 'archive' | 'period', number[]> = { first: [], archive: [], period: [] };
  for (let round = 0; round < ROUNDS; round++) {
    await page.goto('about:blank');
    await openHome(page, { hash: '#tabstrip-profile' });
    await page.locator('#profile-vitals').click();
    await expect(page.locator('#pulseRateLabel')).toBeVisible();
    await page.waitForTimeout(2000);
    const release = await slowDown(page);
    times.first.push(await page.evaluate(timeUntilDrawn, 'ion-item:has(#pulseRateLabel)'));
    const choose = (period: number) => page.evaluate(timeUntilDrawn, `#period-selector > :nth-child(${period})`);
    // The record contains half of the year, and the archive the rest.
    times.archive.push(await choose(4));
    // Leaves the period, so that choosing it again is a real change.
    await choose(2);
    times.period.push(await choose(4));
    await release();
  }
  const { archive, first, period } = Object.fromEntries(
    Object.entries(times).map(([name, list]) => [name, Math.round(Math.min(...list))]),
  ) as Record<keyof typeof times, number>;
  console.log(
    `the chart of ${READINGS} readings: ${first} ms, at most ${FIRST_CHART} ms; another period: ${period} ms, at most ${OTHER_PERIOD} ms, and ${archive} ms when older readings are fetched`,
  );
  expect(first).toBeLessThanOrEqual(FIRST_CHART);
  expect(period).toBeLessThanOrEqual(OTHER_PERIOD);
});
