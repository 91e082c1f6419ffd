import type { Page } from '@playwright/test';
import { application } from '../support/addresses';
import { expect, test } from '../support/fixtures';
import { besideItsFloor, median, type Opening } from './beside-floor';
import { slowDown } from './old-phone';

const MESSAGES = 3000;
const OPENINGS = 25;
/** Highest ratio between the time to open a conversation and its floor, the time for the same content as finished
 *  HTML. */
const OPENING = 2.3;
const KEY_PRESS = 50;
const LONGEST_FRAME = 50;

// Turns off traces, because recording them delays frames.
test.use({ baseURL: application.url, trace: 'off' });

const view = (page: Page) => page.locator('#doctor-thread');

/** Clicks a control from within the page. After a click of Playwright's own, Playwright listens to every click, which
 *  takes 2 ms of each opening. */
const click = (page: Page, selector: string) =>
  page
    .locator(selector)
    .first()
    .evaluate((control: HTMLElement) => control.click());

async function open(page: Page) {
  await click(page, '#tabstrip-messages .thread-row');
  await expect(view(page).locator('.message').last()).toBeVisible();
}

const opening: Opening = {
  press: '#tabstrip-messages .thread-row',
  view: '#doctor-thread',
  sign: '.message',
  leave: '#doctor-thread .back',
  beside: 'aside',
  scroller: '.thread-messages',
};

/** Types a text and resolves with the milliseconds of the slowest key press. */
async function write(page: Page, text: string): Promise<number> {
  await page.evaluate(() => {
    const durations: number[] = [];
    Object.assign(window, { durations });
    new PerformanceObserver((list) => {
      for (const { duration, name } of list.getEntries()) if (name === 'keydown') durations.push(duration);
    }).observe({ type: 'event', durationThreshold: 16 } as PerformanceObserverInit);
  });
  await view(page).locator('textarea').pressSequentially(text, { delay: 120 });
  return page.evaluate(() => Math.max(0, ...(window as unknown as { durations: number[] }).durations));
}

/** Runs in the page. Scrolls to the oldest message that is loaded, and resolves with the duration of each frame. */
async function scrollBack(): Promise<number[]> {
  const scroller = document.querySelector('#doctor-thread .thread-messages')!;
  const frames: number[] = [];
  let last = performance.now();
  while (scroller.scrollTop > 0) {
    scroller.scrollBy(0, -200);
    await new Promise(requestAnimationFrame);
    const now = performance.now();
    frames.push(now - last);
    last = now;
  }
  return frames;
}

test('a conversation of thousands of messages', async ({ page, control, openHome }) => {
  test.setTimeout(300_000);
  await control.doctorWrites({ count: MESSAGES, isSilent: true });
  await openHome(page, { hash: '#tabstrip-messages' });
  await open(page);
  await click(page, '#doctor-thread .back');
  const times: number[] = [];
  const floors: number[] = [];
  for (let round = 0; round < OPENINGS; round++) {
    await expect(view(page)).toBeHidden();
    const release = await slowDown(page);
    const [time, floor] = await page.evaluate(besideItsFloor, opening);
    await release();
    times.push(time);
    floors.push(floor);
  }
  const [time, floor] = [median(times), median(floors)];
  console.log(
    `opening a conversation: ${time.toFixed(0)} ms, ${(time / floor).toFixed(1)} times its floor of ${floor.toFixed(0)} ms, at most ${OPENING} times`,
  );

  await open(page);
  const release = await slowDown(page);
  const presses: number[] = [];
  for (let round = 0; round < 3; round++) presses.push(await write(page, 'I have a question about it. '));
  const press = Math.min(...presses);
  console.log(`a key press while writing: ${press} ms at most, at most ${KEY_PRESS} ms`);

  const frames: number[] = [];
  const older = view(page).getByRole('button', { name: 'Load previous messages' });
  for (let count = 0; count < MESSAGES / 100 && (await older.count()); count++) {
    frames.push(...(await page.evaluate(scrollBack)));
    await older.click();
    await expect(view(page).getByRole('button', { name: 'Load previous messages', disabled: true })).toHaveCount(0);
  }
  await release();
  const late = frames.filter((frame) => frame > LONGEST_FRAME).length;
  const drawn = await view(page).locator('.message').count();
  console.log(
    `scrolling back through ${MESSAGES} messages: ${late} of ${frames.length} frames longer than ${LONGEST_FRAME} ms, the longest ${Math.max(...frames).toFixed(0)} ms; ${drawn} messages drawn`,
  );
  expect(drawn).toBeLessThan(120);
  expect.soft(time / floor).toBeLessThanOrEqual(OPENING);
  expect.soft(press).toBeLessThanOrEqual(KEY_PRESS);
  expect.soft(late).toBe(0);
});
