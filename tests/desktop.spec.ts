/*
 * Measures the layout on wide screens and follows the focus through it. The helpers turn an
 * element's bounding box into numbers, and the tests compare them between sections, conversations
 * and window sizes instead of expecting fixed places. Small tolerances absorb fractions of a
 * pixel. The last test leaves measuring aside and checks which element has the focus after each
 * key.
 */
import type { Locator } from '@playwright/test';
import { expect, test } from './support/fixtures';
import { view } from './support/steps';

test.skip(({ isMobile }) => isMobile, 'A phone has one column, and no scrollbar beside it.');

const box = async (element: Locator) => (await element.boundingBox())!;

/**
 * Left and right edge in whole pixels, so fractions don't make equal lines look different.
 */
const edges = async (element: Locator) => {
  const { width, x } = await box(element);
  return [Math.round(x), Math.round(x + width)] as const;
};

test('long or short, wide or not, each section begins on the same line, and its bar begins and ends with it', async ({
  page,
  openHome,
}) => {
  await openHome(page);
  for (const width of [1000, 1920]) {
    await page.setViewportSize({ width, height: 700 });
    // Collects the left edge of each section's column. Equal values fall together, so a size of 1
    // at the end means one common line. The set is new for each width, since the line may move
    // with the window.
    const places = new Set<number>();
    for (const section of ['search', 'messages', 'condition', 'profile']) {
      await page.locator(`#sectionTabStrip [data-section=${section}]`).click();
      const shown = page.locator('.view:not(.is-left)');
      const column = await edges(shown.locator('ion-content > .column'));
      const button = await edges(shown.locator('ion-header').getByRole('button').last());
      places.add(column[0]);
      // The last button of the bar may end up to 20 pixels inside the column but never beyond it.
      // With a column ending at 960, its edge must lie above 940 and at most at 960.
      expect(column[1] - button[1], section).toBeGreaterThanOrEqual(0);
      expect(column[1] - button[1], section).toBeLessThan(20);
    }
    expect([...places]).toHaveLength(1);
  }
});

test('a conversation and its name are in line, whoever it is with, and a notice covers neither bar nor list', async ({
  page,
  control,
  openHome,
}) => {
  await openHome(page, { hash: '#tabstrip-messages' });
  await page.locator('#tabstrip-messages .thread-row').first().click();
  const thread = view(page, 'doctor-thread');
  const list = thread.getByRole('complementary');
  const bars: number[] = [];
  for (const name of [/Anna Weber/, /Our care team/]) {
    await list.getByRole('button', { name }).click();
    const title = thread.getByRole('heading', { name });
    const [own, text] = [await box(title), await box(thread.locator('.thread-messages-list'))];
    // Compares the centres, left edge plus half the width, because the name and the messages
    // differ in width.
    expect(Math.abs(own.x + own.width / 2 - text.x - text.width / 2)).toBeLessThan(2);
    bars.push((await box(thread.locator('header').first())).height);
  }
  expect(bars[0]).toBe(bars[1]);
  // Nothing may cover the title, which can be pressed.
  await thread.locator('h1 button').click({ trial: true });
  // Runs in the browser and can't use variables of the test. Content higher than its box means a
  // name that is cut off; one pixel is allowed for rounding.
  const isCut = (names: Element[]) => names.some((name) => name.scrollHeight > name.clientHeight + 1);
  expect(await list.locator('.name').evaluateAll(isCut)).toBe(false);

  await control.doctorWrites({ fields: { message: 'Good news' } });
  const notice = page.getByRole('status').filter({ hasText: 'Good news' });
  await expect(notice.getByRole('button', { name: 'Close' })).toBeVisible();
  // This far down, the notice is away from the bar at the top.
  expect((await box(notice.getByRole('button', { name: 'Close' }))).y).toBeGreaterThan(500);

  await page.setViewportSize({ width: 390, height: 700 });
  await thread.getByRole('textbox').fill('Half of the window is for the words.');
  // Half of 390 is 195, and the limit lies just below it. Polls because the box may take its new
  // width a little after the text is there.
  await expect.poll(async () => (await box(thread.getByRole('textbox'))).width).toBeGreaterThan(190);
});

test('the keyboard passes all doctors with one step on the way to a new case', async ({ page, openHome }) => {
  await openHome(page, { hash: '#tabstrip-messages' });
  await view(page, 'send-case-banner').click();
  const help = view(page, 'send-case-help');
  // Begins directly before the doctors, so the next Tab shows where the row is entered.
  await help.getByRole('button', { name: 'See all' }).focus();
  await page.keyboard.press('Tab');
  await expect(help.getByRole('button', { name: /Anna Weber/ })).toBeFocused();
  // Arrow keys move within the row, and the next Tab leaves it from the second doctor. With a stop
  // at each doctor, it would lead to a third one and not to "Continue".
  await page.keyboard.press('ArrowRight');
  await expect(help.getByRole('button', { name: /Ivan Petrov/ })).toBeFocused();
  await page.keyboard.press('Tab');
  await expect(help.getByRole('button', { name: 'Continue' })).toBeFocused();
});
