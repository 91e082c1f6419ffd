/*
 * Measures how long the viewer needs to draw the first page of a long PDF once the document has
 * arrived. A script in the viewer's frame notes the time of drawing on the home page, and each
 * round subtracts from it the end of the download. Every round has to clear both values first and
 * close the viewer afterwards.
 */
import type { ImageRecord } from '../../src/documents';
import type { PdfService } from '../../src/documents/pdf/pdf-service';
import { application } from '../support/addresses';
import { expect, test } from '../support/fixtures';
import { longReport } from '../support/long-report';
import { slowDown } from './old-phone';

const GOAL = 500;
const ROUNDS = 7;

interface Home {
  vemo: { client: { pdfService: PdfService }; navigate(address: string): void };
  /** time at which the first page was visible */
  seenAt?: number;
}

test.use({ baseURL: application.url, trace: 'off' });

test('first page of a long PDF', async ({ page, control, openHome }) => {
  test.slow();
  // Runs in every frame. In the viewer's, it notes when the first page is drawn.
  await page.addInitScript(() => {
    // The home page is its own parent, so only embedded frames go on to observe.
    if (parent === window) return;
    new MutationObserver((_changes, observer) => {
      if (!document.querySelector('canvas')) return;
      observer.disconnect();
      // The timer starts within a frame and runs after it, so the time includes painting.
      requestAnimationFrame(() =>
        setTimeout(() => {
          // Each frame counts from its own time origin, so this stores an absolute time that the
          // home page can convert.
          (parent as unknown as Home).seenAt = performance.timeOrigin + performance.now();
        }),
      );
    }).observe(document, { childList: true, subtree: true });
  });
  await openHome(page);
  await page.waitForFunction(() => (window as unknown as Home).vemo?.client?.pdfService);
  await control.upload('long-report.pdf', await longReport(30));
  const records = (await control.records('image')) as unknown as ImageRecord[];
  const report = records.find(({ images }) => images[0]!.name === 'long-report.pdf')!;
  await slowDown(page);

  // Delays the document, because with a real connection the viewer has loaded before it.
  await control.disturb('/imageFile/', { delay: 1500, times: ROUNDS });

  const times: number[] = [];
  for (let round = 0; round < ROUNDS; round++) {
    await page.evaluate((record) => {
      const home = window as unknown as Home;
      // Otherwise the wait below would end at once with the time of the round before.
      home.seenAt = undefined;
      performance.clearResourceTimings();
      home.vemo.client.pdfService.openReviewDocument(record);
    }, report);
    await page.waitForFunction(() => (window as unknown as Home).seenAt);
    times.push(
      await page.evaluate(() => {
        const document = performance.getEntriesByType('resource').find(({ name }) => name.includes('/imageFile/'))!;
        const { responseEnd } = document as PerformanceResourceTiming;
        // For example, seen at 10,700 with an origin of 8000 is 2700 on this page's clock. If the
        // response ended at 2500, drawing took 200 ms.
        return (window as unknown as Home).seenAt! - performance.timeOrigin - responseEnd;
      }),
    );
    await page.evaluate(() => (window as unknown as Home).vemo.navigate('#:back'));
    await expect(page.locator('#view-pdf')).toBeHidden();
  }
  // The fastest round counts, because other work on the machine only makes it slower.
  const fastest = Math.min(...times);
  console.log(`first page of a PDF with 30 pages: ${fastest.toFixed(0)} ms after its arrival, at most ${GOAL} ms`);
  expect(fastest).toBeLessThanOrEqual(GOAL);
});
