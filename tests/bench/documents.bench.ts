import { application } from '../support/addresses';
import { expect, test } from '../support/fixtures';
import { longestFrame } from './longest-frame';

const LONGEST_FRAME = 50;
const DOCUMENTS = 500;

// Turns off traces, because recording them delays frames.
test.use({ baseURL: application.url, trace: 'off' });

test(`scrolling the list of ${DOCUMENTS} documents`, async ({ page, control, openHome }) => {
  test.setTimeout(240_000);
  const demo = await control.records('image');
  for (let count = demo.length; count < DOCUMENTS; count++) {
    const { _id, ...fields } = demo[count % demo.length]!;
    // Gives each document a day of its own. Otherwise the list would show one kind after the other.
    await control.addRecord('image', { ...fields, date: new Date(Date.now() - count * 86_400_000).toISOString() });
  }
  const longest = await longestFrame(page, async () => {
    await page.goto('about:blank');
    await openHome(page, { hash: '#tabstrip-profile' });
    await page.locator('#profile-images').click();
    const list = page.locator('#tabstrip-profile-view-images');
    await expect(list.locator('img').first()).toBeVisible();
    return list.locator('ion-content .inner-scroll');
  });
  console.log(`scrolling the list of ${DOCUMENTS} documents: longest frame ${longest} ms, at most ${LONGEST_FRAME} ms`);
  expect(longest).toBeLessThanOrEqual(LONGEST_FRAME);
});
