import type { Locator, Page } from '@playwright/test';
import { slowDown } from './old-phone';

const ROUNDS = 3;

/** Runs in the page. Scrolls from the top to the end and resolves with the longest time between two frames. */
async function scroll(element: Element): Promise<number> {
  const nextFrame = () => new Promise<number>(requestAnimationFrame);
  const end = element.scrollHeight - element.clientHeight;
  let longest = 0;
  let last = await nextFrame();
  for (let top = 0; top < end; top += 40) {
    element.scrollTop = top;
    const now = await nextFrame();
    longest = Math.max(longest, now - last);
    last = now;
  }
  return longest;
}

/** Resolves with the longest frame in milliseconds while a list scrolls. The best of some rounds counts, because other
 *  work on the machine only makes frames longer. `open` shows the list and its pictures again. */
export async function longestFrame(page: Page, open: () => Promise<Locator>): Promise<number> {
  const rounds: number[] = [];
  for (let round = 0; round < ROUNDS; round++) {
    const list = await open();
    await page.waitForTimeout(1000);
    const release = await slowDown(page);
    rounds.push(await list.evaluate(scroll));
    await release();
  }
  return Math.round(Math.min(...rounds));
}
