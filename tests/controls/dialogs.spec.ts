/*
 * Opens dialogs, action sheets and a loading list by key, mouse and touch, and checks who gets the
 * focus and the presses while they are open. The tests open a bench, press one of its buttons
 * through the button helper, and then look at the window by its role and name. What was chosen is
 * read from a status or output element of the bench, so an answer counts only once the page has
 * received it. Where nothing is supposed to happen, a test first waits for the page to settle or
 * for a known event.
 */
import { expect, type Page, test } from '@playwright/test';
import { untilAtRest } from '../support/at-rest';
import { openBench, state } from '../support/workbench';

/**
 * An exact name keeps longer names that contain the word from matching. If several buttons still
 * match, the first in the document is taken, because an action on more than one element would
 * throw.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).first();
/** Resolves with whether the focus is on the page below the dialog. The browser's own controls are also in the tab
 *  order. While one of them has the focus, the page reports its body. */
const focusIsBeneath = (page: Page) =>
  page.evaluate(() => document.activeElement !== document.body && !document.activeElement?.closest('dialog'));

for (const [keys, answer] of [
  // Enter alone must never confirm what can't be undone.
  [['Enter'], 'false'],
  [['Escape'], 'false'],
  [['Tab', 'Enter'], 'true'],
] as const)
  test(`${keys.join(' and ')} answers a question with ${answer}`, async ({ page }) => {
    await openBench(page, 'Dialogs');
    await button(page, 'Confirm').press('Enter');
    const question = page.getByRole('alertdialog', { name: 'Delete' });
    // The s flag lets the dot run across line breaks. The tag is expected as plain characters, so
    // markup within the question is shown and not interpreted.
    await expect(question).toHaveAccessibleDescription(/^Please type DELETE .*<i>You are/s);
    // Keys go to whatever has the focus, so this wait has to come before them. Enter alone then
    // presses Cancel and gives false, while Tab and Enter move on to the confirming button and
    // give true.
    await expect(question.getByRole('button', { name: 'Cancel' })).toBeFocused();
    for (const key of keys) await page.keyboard.press(key);
    await expect(question).toBeHidden();
    await expect(page.locator('ion-button', { hasText: 'Confirm' })).toBeFocused();
    await expect(page.getByRole('status').getByText(answer)).toBeVisible();
  });

test('the focus stays in an open window, and the page beneath takes no press', async ({ page }) => {
  await openBench(page, 'Dialogs');
  await button(page, 'Alert').press('Enter');
  const message = page.getByRole('alertdialog', { name: 'Alert' });
  // The focus is checked after every Tab, not just at the end, because it could leave the window
  // and come back within the five presses.
  for (let press = 0; press < 5; press++) {
    await page.keyboard.press('Tab');
    expect(await focusIsBeneath(page)).toBe(false);
  }
  await page.mouse.click(5, 5);
  await expect(message).toBeVisible();
});

test('a step back beneath an open window leaves it the focus', async ({ page }) => {
  await openBench(page, 'Dialogs');
  // Adds a history entry within the same document. The step back then only changes the hash, and
  // the bench with its open window stays loaded.
  await page.evaluate(() => history.pushState(null, '', '#elsewhere'));
  await button(page, 'Alert').press('Enter');
  const message = page.getByRole('alertdialog', { name: 'Alert' });
  await expect(message.getByRole('button')).toBeFocused();
  await page.evaluate(
    () =>
      new Promise((resolve) => {
        // The timeout resolves after the other hashchange listeners have had their turn. Without
        // it, Enter could come before the page has reacted to the step back.
        addEventListener('hashchange', () => setTimeout(resolve));
        history.back();
      }),
  );
  // Sent to the page and not to a certain button: it closes the message only if the message's
  // button still has the focus.
  await page.keyboard.press('Enter');
  await expect(message).toBeHidden();
});

test('keys do nothing on a page that is being saved', async ({ page }) => {
  await openBench(page, 'Dialogs');
  await button(page, 'Saving...').press('Enter');
  await expect(page.locator('.saving-label')).toHaveText('Saving...');
  // Pressed while the label is up, this key must be lost, not kept for later. That is why the
  // dialog is looked for only after the label has gone. The last press shows that the same button
  // works again.
  await button(page, 'Alert').press('Enter');
  await expect(page.locator('.saving-label')).toBeHidden();
  await expect(page.getByRole('alertdialog')).toBeHidden();
  await button(page, 'Alert').press('Enter');
  await expect(page.getByRole('alertdialog')).toBeVisible();
});

test('a loading list lies in its element and goes back to the page', async ({ page }) => {
  await openBench(page, 'Dialogs');
  const list = state(page, 'Loading: list');
  await list.getByRole('button').click();
  await expect(list.locator('.box > .loading-list')).toBeVisible();
  await expect(list.getByText('You are currently offline')).toBeAttached();
  // Passes both for a hidden list and for none at all directly under the body. The next check then
  // waits until the list has left its element.
  await expect(page.locator('body > .loading-list')).toBeHidden();
  await expect(list.locator('.loading-list')).toHaveCount(0);
});

test('an action is chosen by keyboard, beside its button or from below', async ({ page }) => {
  await openBench(page, 'ActionSheet');
  const sheet = page.getByRole('dialog', { name: 'Edit' });
  const anchor = button(page, 'Edit');
  // Both sizes use the same page, so each round has to end with the sheet closed and the focus
  // back on the button.
  for (const size of [
    { width: 1280, height: 800 },
    { width: 390, height: 844 },
  ]) {
    await page.setViewportSize(size);
    await anchor.press('Enter');
    await expect(sheet).toBeVisible();
    // A sheet that is still moving would give a box from the middle of its way, so its animations
    // have to finish before it is measured.
    await sheet.evaluate((element) => Promise.all(element.getAnimations().map(({ finished }) => finished)));
    const [box, from] = [(await sheet.boundingBox())!, (await anchor.boundingBox())!];
    // On a wide page the sheet starts less than 12 pixels below the button: with a button at 100
    // that is 40 high, a sheet at 148 gives 8. On a narrow one its lower edge meets that of the
    // viewport, at 844.
    if (size.width > 768) expect(Math.round(box.y - from.y - from.height)).toBeLessThan(12);
    else expect(Math.round(box.y + box.height)).toBe(size.height);
    await page.keyboard.press('Tab');
    await page.keyboard.press('Enter');
    await expect(sheet).toBeHidden();
    await expect(page.locator('output')).toHaveText('delete');
    await expect(page.locator('ion-button').first()).toBeFocused();
  }
});

test('on a low page the way out of a sheet stays in sight', async ({ page }) => {
  await page.setViewportSize({ width: 390, height: 200 });
  await openBench(page, 'ActionSheet');
  await button(page, 'Edit').press('Enter');
  const cancel = page.getByRole('dialog', { name: 'Edit' }).getByRole('button', { name: 'Cancel' });
  // The ratio of 1 asks for the whole button, not just an edge of it, within the 200 pixels of
  // height.
  await expect(cancel).toBeInViewport({ ratio: 1 });
});

test.describe('on a phone', () => {
  test.use({ hasTouch: true, viewport: { width: 390, height: 844 } });

  test('lifting the finger that opened a sheet chooses nothing', async ({ page }) => {
    await openBench(page, 'ActionSheet');
    const anchor = page.locator('ion-button').first();
    // Opens the sheet as soon as the finger comes down, so the finger is still on the screen when
    // the sheet appears. With once, a later touch doesn't open it again.
    await anchor.evaluate((element: HTMLElement) =>
      addEventListener('touchstart', () => element.click(), { once: true }),
    );
    // A tap would press and lift in one go. The protocol session, which needs Chromium, sends the
    // two halves apart, so the sheet can open between them.
    const finger = await page.context().newCDPSession(page);
    await finger.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x: 195, y: 700 }] });
    const entry = page.getByRole('dialog').getByRole('button', { name: 'Edit' });
    await expect(entry).toBeVisible();
    await finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
    // A choice made by the lifted finger might show a little late. Without this wait, the next
    // check could pass before it.
    await untilAtRest(page);
    await expect(entry).toBeVisible();
    await entry.click();
    await expect(page.locator('output')).toHaveText('edit');
  });
});

test('a press outside closes a window that allows it, the end of a selection does not', async ({ page }) => {
  await openBench(page, 'OverlayDialog');
  await button(page, 'Open').click();
  const modal = page.getByRole('dialog', { name: 'Alert' });
  // The press starts on the text and ends outside the window. The browser then sends the click to
  // the nearest common ancestor of both places, so the click alone looks like a press outside. The
  // later click at the same point also starts there, and must close the window.
  await modal.getByText('You are').first().hover();
  await page.mouse.down();
  await page.mouse.move(20, 400);
  await page.mouse.up();
  await untilAtRest(page);
  await expect(modal).toBeVisible();
  await page.mouse.click(20, 400);
  await expect(modal).toBeHidden();
});
