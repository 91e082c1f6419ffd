import type { DoctorSearchReply } from '../../src/doctors';
import { application } from '../support/addresses';
import { expect, test } from '../support/fixtures';
import { slowDown } from './old-phone';

const GOAL = 100;
const DOCTORS = 1000;
const ROUNDS = 4;

// Turns off traces, because recording them delays frames.
test.use({ baseURL: application.url, trace: 'off' });

test(`key press in the doctor search above ${DOCTORS} results`, async ({ page, openHome }) => {
  test.setTimeout(240_000);
  let known: DoctorSearchReply['items'] = [];
  await page.route('**/searchDoctors*', async (route) => {
    const { items } = (await (await route.fetch()).json()) as DoctorSearchReply;
    if (items.length) known = items;
    const all = Array.from({ length: DOCTORS }, (_, index) => {
      const { doctorData } = known[index % known.length]!;
      return { doctorData: { ...doctorData, doctorId: String(index) } };
    });
    await route.fulfill({ json: { items: all, hasMore: false } });
  });
  await openHome(page);
  await page.getByRole('button', { name: 'Browse all' }).click();
  const search = page.locator('#find-doctor');
  await expect(search.locator('li').first()).toBeVisible();
  await search.getByRole('searchbox').click();
  await slowDown(page);

  /** Types a name and resolves with the milliseconds of the slowest letter. */
  const type = async () => {
    await page.evaluate(() => {
      const times: number[] = [];
      const note = (list: PerformanceObserverEntryList) => times.push(...list.getEntries().map((e) => e.duration));
      new PerformanceObserver(note).observe({ type: 'event', durationThreshold: 16 } as PerformanceObserverInit);
      Object.assign(window, { times });
    });
    await page.keyboard.type('weber', { delay: 150 });
    await expect(search.locator('li').first()).toBeVisible();
    // Waits until the list is drawn again and its pictures have arrived.
    await page.waitForTimeout(1500);
    await page.keyboard.press('Control+A');
    return page.evaluate(() => Math.max(0, ...(window as unknown as { times: number[] }).times));
  };
  const times: number[] = [];
  for (let round = 0; round < ROUNDS; round++) times.push(await type());
  // The fastest round counts, because other work on the machine only makes it slower.
  const time = Math.min(...times);
  console.log(`key press in the doctor search: ${time} ms, at most ${GOAL} ms`);
  expect(time).toBeLessThanOrEqual(GOAL);
});
