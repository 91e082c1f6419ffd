/*
 * Exercises the lists of the workbench: rows that are swiped open and deleted, lists that load
 * more, grids of pictures and documents, and markup from the server. The tests act as a finger, a
 * mouse or a keyboard would, and mostly read the outcome from a status element within the example.
 * In the swipe list this status adds up what was reported, so its full text also proves that
 * nothing was reported twice or by mistake. Steps within a test build on each other and can't be
 * reordered freely.
 */
import { devices, expect, type Locator, type Page, test } from '@playwright/test';
import { drag } from '../support/finger';
import { openBench, state } from '../support/workbench';

const phone = devices['Pixel 7'];

/**
 * Starts in the middle of the element. The sign of the distance gives the direction: -100 is the
 * swipe that uncovers the delete button, 100 the opposite one. The box is measured without
 * scrolling, so the element must already be in the viewport.
 */
async function swipe(page: Page, element: Locator, distance: number) {
  const box = (await element.boundingBox())!;
  await drag(page, { x: box.x + box.width / 2, y: box.y + box.height / 2 }, distance);
}

test.describe('swipe list', () => {
  const list = (page: Page) => state(page, 'Swipe to delete');
  // Matches a part of the text, so a name has to occur in one row only.
  const row = (page: Page, name: string) => list(page).getByRole('listitem').filter({ hasText: name });
  const opened = (page: Page) => list(page).locator('.delete-button-row');

  test.describe('on a phone', () => {
    // Only these fields of the device are taken. The whole device would also set the default
    // browser, which Playwright refuses within a describe block.
    test.use({ userAgent: phone.userAgent, viewport: phone.viewport, hasTouch: true, isMobile: true });

    test('a swipe shows the delete button of one row, and the next tap anywhere else only hides it', async ({
      page,
    }) => {
      await openBench(page, 'XListView');
      await swipe(page, row(page, 'Conditions'), -100);
      await expect(opened(page)).toContainText('Conditions');
      await swipe(page, row(page, 'Profile'), -100);
      await expect(opened(page)).toHaveCount(1);
      await expect(opened(page)).toContainText('Profile');

      // With Profile still open, this tap is used up by closing it, and the status stays empty.
      // Only the second tap on the same row opens Search.
      await row(page, 'Search').tap();
      await expect(opened(page)).toHaveCount(0);
      await expect(list(page).getByRole('status')).toBeEmpty();
      await row(page, 'Search').tap();
      await expect(list(page).getByRole('status')).toHaveText('open Search');

      // Opens Profile, swipes it back and then tries Messages. None of the rows may be open
      // afterwards, Messages included.
      await swipe(page, row(page, 'Profile'), -100);
      await swipe(page, row(page, 'Profile'), 100);
      await swipe(page, row(page, 'Messages'), -100);
      await expect(opened(page)).toHaveCount(0);

      await swipe(page, row(page, 'Profile'), -100);
      await row(page, 'Profile').getByRole('button', { name: 'Delete' }).tap();
      await expect(list(page).getByRole('status')).toHaveText('open Search, delete Profile');
      await expect(list(page).getByRole('listitem')).toHaveCount(3);
      await expect(opened(page)).toHaveCount(0);
    });

    test('a long press reports the row once and doesn’t open it', async ({ page }) => {
      // Installed before the bench opens, so that the page sets its timers on the replaced clock,
      // which can be moved forward further down.
      await page.clock.install();
      await openBench(page, 'XListView');
      const box = (await row(page, 'Profile').boundingBox())!;
      await page.mouse.move(box.x + 60, box.y + 20);
      await page.mouse.down();
      // The browser would open its own menu before the long press ends, and interrupt the touch.
      const getsMenu = await row(page, 'Profile').evaluate((element) =>
        element.dispatchEvent(new Event('contextmenu', { bubbles: true, cancelable: true })),
      );
      // dispatchEvent returns false when a listener has prevented the default, so here the page
      // has kept the browser's menu away.
      expect(getsMenu).toBe(false);
      await expect(list(page).getByRole('status')).toHaveText('hold Profile');
      await page.mouse.up();
      // The same text as before the release: letting go after a long press must not add an open.
      await expect(list(page).getByRole('status')).toHaveText('hold Profile');
      // Moves the page's clock on by 250 milliseconds without waiting for them. The tap after it
      // must count as a new press and open the row.
      await page.clock.runFor(250);
      await row(page, 'Profile').tap();
      await expect(list(page).getByRole('status')).toHaveText('hold Profile, open Profile');
    });
  });

  test('a mouse drags a row open without pressing it', async ({ page }) => {
    await openBench(page, 'XListView');
    const box = (await row(page, 'Profile').boundingBox())!;
    await page.mouse.move(box.x + 300, box.y + 20);
    await page.mouse.down();
    // Goes through 275, 250 and 225 on the way from 300 to 200, so the page sees a drag and not
    // one jump. The two pixels downwards stand for a hand that isn't quite steady.
    await page.mouse.move(box.x + 200, box.y + 22, { steps: 4 });
    await page.mouse.up();
    await expect(opened(page)).toContainText('Profile');
    await expect(list(page).getByRole('status')).toBeEmpty();
  });

  test('a mouse deletes the row that it is over with two presses, and with no double click', async ({ page }) => {
    await openBench(page, 'XListView');
    await row(page, 'Conditions').hover();
    // The first press opens the row. The second one of the double click may then be over the
    // delete button, but must not delete.
    await row(page, 'Conditions').locator('.row-reveal').dblclick();
    await expect(opened(page)).toContainText('Conditions');
    await expect(list(page).getByRole('status')).toBeEmpty();
    // Now the row is open and the button is meant, yet a double click may report the deletion only
    // once.
    await row(page, 'Conditions').getByRole('button', { name: 'Delete Conditions' }).dblclick();
    await expect(list(page).getByRole('status')).toHaveText('delete Conditions');
    // In a narrow window, the middle of a row must still open it.
    await page.setViewportSize({ width: 320, height: 640 });
    await row(page, 'Profile').click();
    await expect(list(page).getByRole('status')).toHaveText('delete Conditions, open Profile');
  });

  test('under the mouse the value of a row can still be read', async ({ page }) => {
    await openBench(page, 'XListView');
    await row(page, 'Search').hover();
    const word = (await row(page, 'Search').locator('.row-reveal').boundingBox())!;
    const value = (await row(page, 'Search').getByText('5.5 mmol/L').boundingBox())!;
    // The right edge of the revealing word may touch the left edge of the value but not pass it. A
    // word at 200 that is 40 wide needs a value at 240 or further right.
    expect(word.x + word.width).toBeLessThanOrEqual(value.x);
  });

  test('a long word makes its button wider', async ({ page }) => {
    await openBench(page, 'XListView', 'language=de');
    // Within this test the name hides the helper above and stands for a single row of another
    // example.
    const opened = state(page, 'With its own word').getByRole('listitem').first();
    const skip = opened.getByRole('button', { name: 'Überspringen' });
    await skip.focus();
    // The scroll width exceeds the client width as soon as the word is cut off, so a difference of
    // 0 means that it fits.
    expect(await skip.evaluate(({ scrollWidth, clientWidth }) => scrollWidth - clientWidth)).toBe(0);
    // Polled because the row takes time to slide. At the end, the right edge of its content meets
    // the left edge of the button: content at -60 that is 320 wide ends at 260, where the button
    // must begin.
    await expect
      .poll(async () => {
        const [content, button] = [await opened.locator('ion-item').boundingBox(), await skip.boundingBox()];
        return Math.round(content!.x + content!.width - button!.x);
      })
      .toBe(0);
  });

  test('with the keyboard the delete button follows its row', async ({ page }) => {
    await openBench(page, 'XListView');
    await row(page, 'Conditions').getByRole('button', { name: 'Conditions', exact: true }).focus();
    // The first Tab reaches the delete button of Conditions and opens that row, the second leaves
    // it and closes the row again. The focus is then on Profile, where the Delete key only
    // uncovers the button, and Enter confirms.
    await page.keyboard.press('Tab');
    await expect(opened(page)).toContainText('Conditions');
    await page.keyboard.press('Tab');
    await expect(opened(page)).toHaveCount(0);
    await page.keyboard.press('Delete');
    await expect(opened(page)).toContainText('Profile');
    await page.keyboard.press('Enter');
    await expect(list(page).getByRole('status')).toHaveText('delete Profile');
  });
});

test('a swipe list tells when it is drawn', async ({ page }) => {
  await openBench(page, 'XListView');
  await expect(state(page, 'A plain list').getByRole('status')).toHaveText('true');
});

test('a list brings more on demand, or by itself until it fails', async ({ page }) => {
  await openBench(page, 'ListView');
  const onDemand = state(page, 'More on demand');
  const more = onDemand.getByRole('button', { name: 'Press to load more' });
  await more.press('Enter');
  await expect(onDemand.locator('.list-row')).toHaveCount(10);
  // The button must keep the focus while rows are added, so that the keyboard can ask for more
  // straight away. After the last rows, at 15, it disappears.
  await expect(more).toBeFocused();
  await more.click();
  await expect(onDemand.locator('.list-row')).toHaveCount(15);
  await expect(onDemand.getByRole('button')).toHaveCount(0);

  const endless = state(page, 'Endless');
  await endless.scrollIntoViewIfNeeded();
  // Bringing this row into view is what asks for more. The row a year earlier appears without a
  // press.
  await endless.getByText('Dec 2026').scrollIntoViewIfNeeded();
  await expect(endless.getByText('Dec 2025')).toBeAttached();
  // From here on loading fails. The list stops loading by itself and offers a button, which must
  // be ready for another try even after a press that fails too.
  await endless.getByRole('checkbox').check();
  await endless.locator('.list-row').last().scrollIntoViewIfNeeded();
  await endless.getByRole('button', { name: 'Load more' }).click();
  await expect(endless.getByRole('button', { name: 'Load more' })).toBeEnabled();
  await endless.getByRole('checkbox').uncheck();
  // Counted only after the failed attempt has ended, so that no late rows spoil the sum. One
  // successful load brings 12: from 24 rows to 36.
  const count = await endless.locator('.list-row').count();
  await endless.getByRole('button', { name: 'Load more' }).click();
  await expect(endless.locator('.list-row')).toHaveCount(count + 12);
});

test.describe('picture grid', () => {
  test('a press opens, and tells which document waits for a signature', async ({ page }) => {
    await openBench(page, 'ImageRepeater');
    const all = state(page, 'Pictures, clips and files');
    await all.getByRole('button', { name: 'photo2.jpg' }).click();
    await expect(all.getByRole('status')).toHaveText('photo2');
    await all.getByRole('button', { name: 'Consent to treatment.pdf' }).press('Enter');
    // The second word is reported for this document only, the picture before it gave just its
    // name.
    await expect(all.getByRole('status')).toHaveText('contract signDocument');
  });

  test('a clip plays once it is converted, and its player has one place', async ({ page }) => {
    await openBench(page, 'PlayVideoButton');
    const clip = state(page, 'converting');
    await expect(clip.getByRole('button', { name: 'Uploading...' })).toBeDisabled();
    // The button changes its name by itself once the clip is converted. The click waits up to ten
    // seconds for that.
    await clip.getByRole('button', { name: 'Play video' }).click({ timeout: 10_000 });
    // A second press on the same clip must not add a second player. Without a name, this locator
    // also requires that the example has just one button.
    await clip.getByRole('button').click();
    await expect(clip.locator('.video-inline-player.video-container-converting')).toHaveCount(1);
    await expect(page.getByRole('main').getByRole('status')).toHaveText('2');
  });

  test('pictures are selected, taken away and uploaded', async ({ page }) => {
    await openBench(page, 'ImageRepeater');
    const select = state(page, 'To select');
    // Finds the button by its pressed state, and would fail if more than one picture were selected
    // at the start.
    await expect(select.getByRole('button', { pressed: true })).toHaveAccessibleName('photo1.jpg');
    // Pressing the selected picture takes it out of the selection, so after the next press only
    // photo3 is left.
    await select.getByRole('button', { name: 'photo1.jpg' }).click();
    await select.getByRole('button', { name: 'photo3.jpg' }).press('Space');
    await expect(select.getByRole('status')).toHaveText('photo3');

    const clear = state(page, 'To take away');
    await clear
      .locator('.image-box')
      .first()
      .click({ position: { x: 10, y: 60 } });
    await expect(clear.locator('.item-box')).toHaveCount(6);
    await clear.getByRole('button', { name: 'Delete knee.mp4' }).click();
    await clear.getByRole('button', { name: 'Delete photo0.jpg' }).click();
    // The six from before, less the clip and the picture just deleted.
    await expect(clear.locator('.item-box')).toHaveCount(4);

    const upload = state(page, 'To add, with an upload under way');
    await upload.getByRole('button', { name: 'Add' }).click();
    await expect(upload.getByRole('button', { name: 'Delete saved2.jpg' })).toBeVisible();
  });

  test('documents are selected with the keyboard, beside a button for new ones', async ({ page }) => {
    await openBench(page, 'DocumentRepeater');
    const select = state(page, 'To select and upload');
    await select.getByRole('button', { name: 'Upload' }).press('Enter');
    // The upload button of one example reports to the status of the other, so the result is read
    // there.
    await expect(state(page, 'To open').getByRole('status')).toHaveText('upload');
    await select.getByRole('button', { name: 'knee.mp4' }).press('Enter');
    await expect(select.getByRole('status')).toHaveText('photo1 playable');
  });
});

test('markup from the server lives with its view model, and values in it never run', async ({ page }) => {
  await openBench(page, 'ServerMarkup');
  const programme = state(page, 'A care programme');
  await expect(programme.getByRole('heading', { level: 3 })).toHaveText('Healthy back');
  await expect(programme.getByText('Ten minutes')).toHaveCSS('font-weight', '700');
  // The title is still that of the bench, so no value in the markup has changed it. It is read
  // once, without waiting, which is why the checks for drawn content come first.
  expect(await page.title()).toBe('Workbench');

  await programme.getByRole('tab', { name: 'Next' }).press('Enter');
  await programme.getByRole('button', { name: 'Plank × 3' }).click();
  await expect(programme.getByRole('status')).toHaveText('en: Plank, de: Unterarmstütz, bg: Планк');
  await programme.getByRole('button', { name: 'photo1.jpg' }).click();
  await expect(programme.getByRole('status')).toHaveText('photo1');
  await programme.getByRole('textbox', { name: 'Name' }).fill('<b>Eva</b>');
  // The typed tags must be found as visible characters. Had the name been taken as markup, only
  // the word between them would be text.
  await expect(programme.getByText('<b>Eva</b>')).toBeVisible();
  await programme.getByRole('checkbox').check();
  await expect(programme.getByRole('button', { name: 'Confirm' })).toBeEnabled();
});
