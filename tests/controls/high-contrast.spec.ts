/*
 * Renders benches with forced colours in a dark scheme and checks that state, focus and words can
 * still be told apart. Controls and words are judged by the pixels of screenshots, the calendar
 * and the time wheels by computed styles. No test names an expected colour, since the palette is
 * the system's: they compare two states, two days or the pixels of one clip.
 */
import { expect, test } from '@playwright/test';
import sharp from 'sharp';
import { openBench } from '../support/workbench';

test.use({ forcedColors: 'active', colorScheme: 'dark' });

for (const [bench, role, name] of [
  ['Fields', 'checkbox', 'Terms & Conditions'],
  ['Rows', 'switch', 'Reminders for treatments'],
] as const)
  test(`in high contrast a ${role} shows its state and the keyboard's place`, async ({ page }) => {
    await openBench(page, bench);
    const control = page.getByRole(role, { name }).first();
    await control.scrollIntoViewIfNeeded();
    const box = (await control.boundingBox())!;
    // Eight pixels more on each side, so that a focus ring drawn outside the control is in the
    // picture. A box at 100 that is 24 wide gives a clip from 92 that is 40 wide.
    const clip = { x: box.x - 8, y: box.y - 8, width: box.width + 16, height: box.height + 16 };
    const picture = () => page.screenshot({ clip, animations: 'disabled', caret: 'initial' });
    const isChecked = await control.isChecked();
    const before = await picture();
    await control.focus();
    // Taken again until it differs from the picture without focus, as the ring may be painted a
    // moment later.
    await expect.poll(async () => (await picture()).equals(before)).toBe(false);
    // The picture with the ring is the new basis. Compared with the first one, the ring alone
    // would pass for a change of state.
    const focused = await picture();
    await page.keyboard.press('Space');
    await expect(control).toBeChecked({ checked: !isChecked });
    await expect.poll(async () => (await picture()).equals(focused)).toBe(false);
  });

for (const [bench, words] of [
  ['Payments', 'Accept'],
  ['ServiceCards', 'Proceed to payment'],
  ['MessageCards', 'Sign document'],
  ['ConclusionCards', 'View diagnosis'],
  ['CallCards', 'Start video call'],
  ['NewsCount', '12'],
] as const)
  test(`in high contrast the words "${words}" are seen on their ground`, async ({ page }) => {
    await openBench(page, bench);
    const button = page.getByText(words, { exact: true }).first();
    await button.scrollIntoViewIfNeeded();
    // The range measures the words and not their element. Two pixels less on each side keep a
    // nearby border out, which would count as a second colour: 80 by 20 becomes 76 by 16.
    const clip = await button.evaluate((element) => {
      const range = document.createRange();
      range.selectNodeContents(element);
      const { x, y, width, height } = range.getBoundingClientRect();
      return { x: x + 2, y: y + 2, width: width - 4, height: height - 4 };
    });
    const data = await sharp(await page.screenshot({ clip }))
      .ensureAlpha()
      .raw()
      .toBuffer();
    // With alpha ensured, a pixel has four bytes and can be read as one 32-bit number, so the set
    // holds the different colours. A single one means that the words can't be told from their
    // ground. The bytes are copied first because a Buffer may be a slice of a larger pool, whose
    // whole memory its buffer property would return.
    expect(new Set(new Uint32Array(new Uint8Array(data).buffer)).size).toBeGreaterThan(1);
  });

test('in high contrast the calendar shows the chosen day, and where the keyboard is', async ({ page }) => {
  await openBench(page, 'DatePickerExt', 'desktop');
  await page.getByRole('button', { name: 'FORMAT7' }).first().click();
  const calendar = page.getByRole('dialog', { name: 'FORMAT7' });
  const styleOf = (day: string) =>
    calendar.getByRole('button', { name: day }).evaluate((element) => {
      const { backgroundColor, outlineStyle } = getComputedStyle(element);
      return { backgroundColor, outlineStyle };
    });
  const chosen = await styleOf('Tuesday 5 March');
  const other = await styleOf('Wednesday 20 March');
  expect(chosen.backgroundColor).not.toBe(other.backgroundColor);
  await calendar.getByRole('button', { name: 'Tuesday 5 March' }).focus();
  // One row down is one week later, from 5 to 12 March. The outline is looked for after a real
  // key, as a focus set by script need not show one.
  await page.keyboard.press('ArrowDown');
  expect((await styleOf('12 March')).outlineStyle).toBe('solid');

  await page.keyboard.press('Escape');
  await page.getByRole('button', { name: /^time/ }).click();
  const wheels = page.getByRole('dialog', { name: 'time' });
  await wheels.getByRole('slider').first().focus();
  await expect(wheels.locator('ion-picker-column').first()).toHaveCSS('outline-style', 'solid');
});
