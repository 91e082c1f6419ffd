/*
 * Checks how the sections of the application are reached and left: by tabs, addresses, the logo,
 * scripts and the browser's way back. A section is recognized by an element whose id mostly begins
 * with `tabstrip-`, and the tab strip marks the current one with `aria-current`. The last tests
 * look at the layout beside a notch and at a tab that the service switches on.
 */
import { expect, test } from './support/fixtures';
import { openSettings } from './support/settings';

test('the application starts with the search, and every tab shows its section', async ({ page, openHome }) => {
  await openHome(page);
  await expect(page.locator('#tabstrip-search')).toBeVisible();
  // The tab for conditions opens the first condition.
  for (const [section, view = section] of [['profile'], ['condition', 'condition-view'], ['messages'], ['search']]) {
    // A section without a second name shows the view of the same name: `profile` leads to
    // `#tabstrip-profile`, but `condition` to `#tabstrip-condition-view`.
    const tab = page.locator(`#sectionTabStrip [data-section=${section}]`);
    await tab.click();
    await expect(page.locator(`#tabstrip-${view}`).getByRole('heading', { level: 1 })).toBeVisible();
    await expect(tab).toHaveAttribute('aria-current', 'page');
  }
});

test('whoever goes back before a tab is there doesn’t wait for it any more', async ({ page, openHome }) => {
  await openHome(page, { hash: '#tabstrip-messages' });
  const messages = page.locator('#tabstrip-messages');
  const dots = page.locator('.default-loader');
  await expect(messages).toBeVisible();
  // The handler neither answers nor passes the request on, so the section keeps loading until the
  // patient goes back.
  await page.route('**/ProfileHomeScreen*', () => {});
  await page.locator('#sectionTabStrip [data-section=profile]').click();
  await expect(dots).toBeVisible();
  await page.goBack();
  await expect(messages).toBeVisible();
  await expect(dots).toBeHidden();
});

test('a site’s link to a section leads there, by way of the edition for large screens', async ({
  page,
  openHome,
  isMobile,
}) => {
  test.skip(isMobile, 'A phone has one edition.');
  await openHome(page);
  await expect(page.locator('#tabstrip-search')).toBeVisible();
  // Leaves the site first, so that the link is followed as from somewhere else.
  await page.goto('about:blank');
  await page.goto('/m/#tabstrip-messages');
  await expect(page.locator('#tabstrip-messages')).toBeVisible();
  // The redirect adds the query and must carry the part after the `#` along.
  await expect(page).toHaveURL(/\/m\/\?desktop=1#tabstrip-messages$/);
});

test('the logo of a wide screen leads to the first section', async ({ page, openHome, isMobile }) => {
  test.skip(isMobile, 'A phone has no room for it.');
  await openHome(page, { hash: '#tabstrip-profile' });
  await page.getByRole('button', { name: 'Vemora' }).click();
  await expect(page.locator('#tabstrip-search')).toBeVisible();
});

test('a section without a tab opens from elsewhere, and back leads to the one before', async ({ page, openHome }) => {
  await openHome(page, { hash: '#tabstrip-messages' });
  await expect(page.locator('#tabstrip-messages')).toBeVisible();
  // A text is evaluated in the page as it stands, so the test needs no type for `$ss`.
  await page.evaluate(`$ss.switchToSection('reminders')`);
  await expect(page.locator('#main-reminders-default')).toBeVisible();
  await expect(page.locator('#sectionTabStrip [aria-current]')).toHaveCount(0);
  await page.goBack();
  await expect(page.locator('#tabstrip-messages')).toBeVisible();
  // After a reload, the page must begin in the section from which the patient came.
  await page.evaluate(`$ss.switchToSection('reminders')`);
  await expect(page.locator('#main-reminders-default')).toBeVisible();
  await page.reload();
  await expect(page.locator('#tabstrip-messages')).toBeVisible();
});

test('on a phone on its side the notch covers nothing, and rows are indented once', async ({
  page,
  openHome,
  isMobile,
}) => {
  test.skip(!isMobile, 'Other screens have none.');
  const [width, notch, margin] = [667, 59, 16];
  await page.setViewportSize({ width, height: 375 });
  // The insets are set through Chromium's own protocol, before the application opens.
  const browser = await page.context().newCDPSession(page);
  await browser.send('Emulation.setSafeAreaInsetsOverride', { insets: { left: notch, right: notch } });
  await openHome(page);
  await openSettings(page);
  const settings = page.locator('#view-options');
  // Polled, because the view slides into its place first.
  await expect
    .poll(async () => {
      const { x, width: wide } = (await settings.locator('ion-list').first().boundingBox())!;
      return [x, x + wide];
    })
    .toEqual([notch + margin, width - notch - margin]);
  // The list spans from 59 + 16 = 75 to 667 - 59 - 16 = 592. The text of a row stands one margin
  // further in, at 59 + 32 = 91; if the row added the notch again, it would be 150.
  expect((await settings.getByText('Language').boundingBox())!.x).toBe(notch + 2 * margin);
  await page.goBack();
  await page.locator('#open-calendars').click();
  // The frame has no margin and begins right at the notch. While it is missing the value is
  // undefined, and the poll goes on.
  await expect
    .poll(async () => (await page.locator('#tabstrip-calendars iframe').boundingBox())?.x, 'the partner’s page')
    .toBe(notch);
});

test('a page of the edition has a tab of its own, where the service has switched it on', async ({
  page,
  openHome,
  control,
}) => {
  const contentHubUrl = new URL('/site/', control.openAddress('/')).href;
  const contentHubConfig = { enableContentHub: true, contentHubPageTitle: 'en: Our clinic', contentHubUrl };
  // Changed before the page opens, so that it starts with the new tab. The language mark `en:` in
  // the title must not appear on the button.
  await control.change({ customData: { featureFlags: { contentHubConfig } } });
  await openHome(page);
  await page.locator('#sectionTabStrip').getByRole('button', { name: 'Our clinic' }).click();
  await expect(page.locator('#tabstrip-contenthub iframe')).toHaveAttribute('src', contentHubUrl);
});
