/*
 * Checks that the application can be used without a mouse and with larger text. The keyboard tests
 * start on the home screen of a wide page and follow the focus: into a new view, out of a closed
 * dialog, or away from a button that has vanished. Where a key could trigger something twice or
 * too early, they also count the requests that the service has received. The last two tests look
 * at font sizes and at the tab strip of a phone.
 */
import { expect, test } from './support/fixtures';
import { openSettings, row } from './support/settings';

test.describe('with the keyboard', () => {
  test.skip(({ isMobile }) => isMobile, 'A phone has none.');
  test.beforeEach(({ page, openHome }) => openHome(page));

  test('the side bar comes first, and a new view is named after its heading', async ({ page }) => {
    await expect(page.getByRole('group', { name: 'Find a specialist' })).toBeFocused();
    // Going one step back from the view must reach the end of the side bar, which shows that the
    // bar comes right before the view in the order of focus.
    await page.keyboard.press('Shift+Tab');
    await expect(page.locator('#sectionTabStrip button').last()).toBeFocused();
    await openSettings(page);
    await expect(page.getByRole('group', { name: 'Settings' })).toBeFocused();
    // The title must not contain the heading, which may name a doctor or an illness: the browser's history keeps
    // titles.
    await expect(page).toHaveTitle(/^Profile – /);
  });

  test('an arrow key looks at another language, and Enter takes it', async ({ page, control }) => {
    await openSettings(page);
    const language = page.getByRole('combobox', { name: 'Language' });
    await language.focus();
    await page.keyboard.press('ArrowUp');
    await expect(language).not.toHaveValue('en');
    await page.keyboard.press('Escape');
    await expect(language).toHaveValue('en');
    // Checked before the second attempt: looking and giving up must send nothing, so the one
    // request counted at the end comes from Enter.
    expect(await control.received('/language/')).toEqual([]);
    await page.keyboard.press('ArrowUp');
    await page.keyboard.press('Enter');
    await expect.poll(async () => (await control.received('/language/')).length).toBe(1);
  });

  test('a call that stops ringing is said to be missed, and Enter opens no older message', async ({
    page,
    control,
  }) => {
    await page.locator('#open-messages').click();
    await page.locator('.thread-row').filter({ hasText: /Weber/ }).first().click();
    await control.doctorWrites({ kind: 'call' });
    // This button disappears when the call ends. The focus must then move to the last message, and
    // not to an older one that the next Enter would open.
    await page.locator('.join-call').getByRole('button').focus();
    await control.doctorWrites({ kind: 'callEnd' });
    await expect(page.getByRole('article').last()).toBeFocused();
    await expect(page.getByRole('status').filter({ hasText: 'Missed video call' })).toBeVisible();
  });

  test('Enter closes the message about an export and asks for no other one', async ({ page, control }) => {
    await openSettings(page);
    await row(page, 'Account data').click();
    await page.getByLabel('Email').fill('martha@example.com');
    await page.keyboard.press('Enter');
    const message = page.getByRole('alertdialog');
    // The message has to be open before the second Enter, which would otherwise go to the form
    // again.
    await expect(message).toBeVisible();
    await page.keyboard.press('Enter');
    await expect(message).toBeHidden();
    await expect(page.getByLabel('Email')).toBeFocused();
    // A single request shows that the second Enter closed the message and did not submit the form
    // once more.
    expect(await control.received('/requestExport')).toHaveLength(1);
  });

  test('who gives up deleting the account goes on at the same row', async ({ page }) => {
    await openSettings(page);
    await row(page, 'Account data').click();
    await row(page, 'Delete your account').focus();
    await page.keyboard.press('Enter');
    // Enter alone must never confirm what can't be undone, so the first button, "Cancel", has the focus.
    await expect(page.getByRole('alertdialog').getByRole('button').first()).toBeFocused();
    // The last button goes on to a second dialog, which asks for a phrase.
    await page.getByRole('alertdialog').getByRole('button').last().press('Enter');
    const phrase = page.getByRole('dialog', { name: 'Delete' });
    // Two dialogs have been opened since the row was left, and the focus must still find its way
    // back to it.
    await phrase.getByRole('button', { name: 'Cancel' }).press('Enter');
    await expect(row(page, 'Delete your account')).toBeFocused();
  });
});

test('all text of a screen follows the size that the user has set', async ({ page, openHome }) => {
  await openHome(page);
  await openSettings(page);
  // Takes the elements that directly contain a text node (type 3) with more than blanks, and so
  // leaves out those that merely wrap others. The text is kept beside the size, so a failed
  // comparison tells which element is meant.
  const sizes = () =>
    page.locator('#view-options ion-content').evaluate((content) =>
      [...content.querySelectorAll('*')]
        .filter((element) => [...element.childNodes].some((node) => node.nodeType === 3 && node.textContent?.trim()))
        .map((element) => ({
          text: element.textContent!.trim(),
          size: Number.parseFloat(getComputedStyle(element).fontSize),
        })),
    );
  const before = await sizes();
  // Sizes that depend on the root's font size double with it. One fixed in pixels would stay as it
  // is and fail: 16 must become 32.
  await page.evaluate(() => {
    document.documentElement.style.fontSize = '200%';
  });
  expect(await sizes()).toEqual(before.map(({ text, size }) => ({ text, size: size * 2 })));
});

test('a covered tab strip takes no focus', async ({ page, openHome, isMobile }) => {
  test.skip(!isMobile, 'Nothing covers the side bar.');
  await openHome(page);
  await openSettings(page);
  // Hidden means here that the strip has no box or is made invisible by its style. Lying behind
  // the settings wouldn't be enough, because the Tab key could still reach it.
  await expect(page.locator('#sectionTabStrip')).toBeHidden();
  // Going back uncovers the strip, which must then be usable again.
  await page.getByRole('link', { name: 'Profile' }).click();
  await expect(page.locator('#sectionTabStrip')).toBeVisible();
});
