import type { Page } from '@playwright/test';
import { application } from '../support/addresses';
import { expect, test } from '../support/fixtures';

const MESSAGES = 3000;
/** how much longer than its floor */
const OPENING = 2;
const KEY_PRESS = 50;
const LONGEST_FRAME = 50;

// Recording takes frames of its own.
test.use({ baseURL: application.url, trace: 'off' });

const view = (page: Page) => page.locator('#doctor-thread');

async function open(page: Page) {
  await page.locator('#tabstrip-messages .thread-row').first().click();
  await expect(view(page).locator('.message').last()).toBeVisible();
}

async function slowDown(page: Page) {
  const browser = await page.context().newCDPSession(page);
  await browser.send('Emulation.setCPUThrottlingRate', { rate: 4 });
  return () => browser.send('Emulation.setCPUThrottlingRate', { rate: 1 });
}

/** Runs in the page: milliseconds until the last message stands, and the same for the messages in sight as finished
 *  HTML. */
async function timeOpening(): Promise<[number, number]> {
  const painted = () => new Promise<void>((done) => requestAnimationFrame(() => setTimeout(done)));
  const thread = () => document.querySelector('#doctor-thread');
  const start = performance.now();
  document.querySelector<HTMLElement>('#tabstrip-messages .thread-row')!.click();
  while (!thread()?.querySelector('.message')) await painted();
  await painted();
  const time = performance.now() - start;
  const { bottom, top } = thread()!.querySelector('.thread-messages')!.getBoundingClientRect();
  const seen = [...thread()!.querySelectorAll('.message')].filter((message) => {
    const box = message.getBoundingClientRect();
    return box.bottom > top && box.top < bottom;
  });
  const html = seen.map(({ outerHTML }) => outerHTML).join('');
  const place = document.createElement('div');
  place.style.cssText = 'position: fixed; inset: 0; background: Canvas; z-index: 9';
  document.body.append(place);
  await painted();
  const floorStart = performance.now();
  place.innerHTML = html;
  await painted();
  const floor = performance.now() - floorStart;
  place.remove();
  return [time, floor];
}

test('a conversation of thousands of messages', async ({ page, control, openHome }) => {
  test.setTimeout(300_000);
  await control.doctorWrites({ count: MESSAGES, isSilent: true });
  await openHome(page, { hash: '#tabstrip-messages' });
  await open(page);
  const times: number[] = [];
  const floors: number[] = [];
  for (let round = 0; round < 7; round++) {
    await page.locator('#doctor-thread .back').click();
    await expect(view(page)).toBeHidden();
    const release = await slowDown(page);
    const [time, floor] = await page.evaluate(timeOpening);
    await release();
    times.push(time);
    floors.push(floor);
  }
  const [time, floor] = [Math.min(...times), Math.min(...floors)];
  console.log(
    `opening a conversation: ${time.toFixed(0)} ms, ${(time / floor).toFixed(1)} times its floor of ${floor.toFixed(0)} ms, at most ${OPENING} times`,
  );

  const release = await slowDown(page);
  await page.evaluate(() => {
    const durations: number[] = [];
    Object.assign(window, { durations });
    new PerformanceObserver((list) => {
      for (const { duration, name } of list.getEntries()) if (name === 'keydown') durations.push(duration);
    }).observe({ type: 'event', durationThreshold: 16 } as PerformanceObserverInit);
  });
  await view(page).locator('textarea').pressSequentially('I have a question about the tablets', { delay: 120 });
  const slowest = await page.evaluate(() => Math.max(0, ...(window as unknown as { durations: number[] }).durations));
  console.log(`a key press while writing: ${slowest} ms at most, at most ${KEY_PRESS} ms`);

  // Back through all of it, a page at a time.
  let longest = 0;
  for (let count = 0; count < MESSAGES / 100; count++) {
    const button = view(page).getByRole('button', { name: 'Load previous messages' });
    if (!(await button.count())) break;
    const frame = await page.evaluate(async () => {
      const scroller = document.querySelector('#doctor-thread .thread-messages')!;
      let [longestFrame, last] = [0, performance.now()];
      while (scroller.scrollTop > 0) {
        scroller.scrollBy(0, -500);
        await new Promise(requestAnimationFrame);
        longestFrame = Math.max(longestFrame, performance.now() - last);
        last = performance.now();
      }
      return longestFrame;
    });
    longest = Math.max(longest, frame);
    await button.click();
    await expect(button).toBeEnabled();
  }
  await release();
  const nodes = await view(page).locator('.message').count();
  console.log(
    `scrolling back through ${MESSAGES} messages: longest frame ${longest.toFixed(0)} ms, at most ${LONGEST_FRAME} ms; ${nodes} of them drawn`,
  );
  expect(nodes).toBeLessThan(120);
  expect.soft(time / floor).toBeLessThanOrEqual(OPENING);
  expect.soft(slowest).toBeLessThanOrEqual(KEY_PRESS);
  expect.soft(longest).toBeLessThanOrEqual(LONGEST_FRAME);
});
