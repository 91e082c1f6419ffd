import type { Page } from '@playwright/test';
import { application } from '../support/addresses';
import { expect, test } from '../support/fixtures';
import { median } from './beside-floor';
import { slowDown } from './old-phone';

const HOME = 'm/?desktop=1#tabstrip-messages';
const ROUNDS = 9;
/** Highest ratio between the time to open the first conversation and its floor, the time for the same finished HTML. */
const GOAL = 2.5;

test.use({ baseURL: application.url, trace: 'off' });

/** Runs in the page. Resolves with the milliseconds from the press on the first conversation until its messages are
 *  visible. With `html`, adds that finished HTML instead of pressing. */
async function openFirst(html: string): Promise<number> {
  const painted = async () => {
    await new Promise(requestAnimationFrame);
    await new Promise((done) => setTimeout(done));
  };
  const find = (selector: string) => document.querySelector<HTMLElement>(selector);
  const list = find('#tabstrip-messages')!;
  await painted();
  const start = performance.now();
  const frame = painted();
  if (html) {
    list.insertAdjacentHTML('afterend', html);
    const messages = find('.thread-messages')!;
    messages.scrollTop = messages.scrollHeight;
  } else list.querySelector<HTMLElement>('.thread-row')!.click();
  for (await frame; !find('#doctor-thread .message')?.offsetHeight; ) await painted();
  return performance.now() - start;
}

/** Runs in the page. Returns the HTML of the open conversation, without the list beside it, which was visible
 *  before. */
function finishedConversation(): string {
  const view = document.querySelector('#doctor-thread')!.cloneNode(true) as Element;
  view.querySelector('aside')?.remove();
  return view.outerHTML;
}

test('the first conversation after a start', async ({ page, context, openHome }) => {
  test.setTimeout(240_000);
  const row = (home: Page) => home.locator('#tabstrip-messages .thread-row').first();
  await openHome(page, { hash: '#tabstrip-messages' });
  await row(page).click();
  await expect(page.locator('#doctor-thread .message').last()).toBeVisible();
  await page.waitForLoadState('networkidle');
  await page.close();

  /** Opens a new page for each measurement, because browsers lay out words faster once they have drawn them. */
  const start = async () => {
    const home = await context.newPage();
    await home.goto(HOME, { waitUntil: 'networkidle' });
    await expect(row(home)).toBeVisible();
    // Waits until the application has prefetched the code for conversations, which it does when the page is idle.
    await home.waitForTimeout(2000);
    await slowDown(home);
    return home;
  };
  const times: number[] = [];
  const floors: number[] = [];
  for (let round = 0; round < ROUNDS; round++) {
    const own = await start();
    times.push(await own.evaluate(openFirst, ''));
    const html = await own.evaluate(finishedConversation);
    await own.close();
    const floor = await start();
    floors.push(await floor.evaluate(openFirst, html));
    await floor.close();
  }
  const [time, floor] = [median(times), median(floors)];
  const ratio = time / floor;
  console.log(
    `opening the first conversation: ${time.toFixed(0)} ms, ${ratio.toFixed(1)} times its floor of ${floor.toFixed(0)} ms, at most ${GOAL} times`,
  );
  expect(ratio).toBeLessThanOrEqual(GOAL);
});
