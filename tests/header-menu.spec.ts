/*
 * Drives the account menu in the site's header through a real browser, mostly by roles, accessible
 * names and ARIA states instead of markup. The signed-in tests start from the patient's cookie,
 * open a page, and then use the mouse, the keyboard or direct calls into the page's
 * `customMenuModule`. The later ones look at the second menu on the partner's page, at a visitor,
 * and at the same menu script loaded into the application. Where a reply of the service matters,
 * the test changes a record, disturbs an address or answers the request itself before it opens the
 * page.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './support/fixtures';

/**
 * A string matches any part of the name, so the button is still found when its name reads "Account
 * 1 MJ".
 */
const profileButton = (page: Page) => page.getByRole('button', { name: 'Account' });
const item = (page: Page, name: string | RegExp) => page.getByRole('menuitem', { name });

/** Calls a function of the header menu, as the application does. */
const tellMenu = (page: Page, call: string) => page.evaluate(`customMenuModule.${call}`);

test.describe('signed in', () => {
  test.skip(({ isMobile }) => isMobile, 'the same in every size');
  // The cookie is in the browser before a test opens its first page, so no test of this group has
  // to go through the sign-in page.
  test.beforeEach(({ context, patient, baseURL }) => context.addCookies([{ ...patient.cookie, url: baseURL }]));

  test('the mouse opens the menu, and a click beside it closes it', async ({ page }) => {
    await page.goto('site/');
    await profileButton(page).click();
    await expect(profileButton(page)).toHaveAttribute('aria-expanded', 'true');
    await expect(item(page, /^Messages/)).toHaveAttribute('href', '/m/#tabstrip-messages');
    // Without a position, Playwright would click the middle of the element and could hit whatever
    // lies there.
    await page.locator('main').click({ position: { x: 5, y: 5 } });
    await expect(item(page, /^Messages/)).toBeHidden();
    await expect(profileButton(page)).toHaveAttribute('aria-expanded', 'false');
  });

  test('the keyboard opens the menu, walks through it and comes back to the button', async ({ page }) => {
    await page.goto('site/');
    await profileButton(page).press('Enter');
    await expect(item(page, 'Search')).toBeFocused();
    // Each key starts from the item that the previous one has left focused, so the order of the
    // pairs matters. ArrowUp on the first item, "Search", wraps round to the last, "Sign out", and
    // ArrowDown wraps back again.
    for (const [key, name] of [
      ['ArrowDown', /^Messages/],
      ['ArrowUp', 'Search'],
      ['ArrowUp', 'Sign out'],
      ['ArrowDown', 'Search'],
      ['End', 'Sign out'],
      ['Home', 'Search'],
    ] as const) {
      await page.keyboard.press(key);
      await expect(item(page, name)).toBeFocused();
    }
    await page.keyboard.press('Escape');
    await expect(profileButton(page)).toBeFocused();
    await expect(profileButton(page)).toHaveAttribute('aria-expanded', 'false');
    // Escape has closed the menu and given the focus to the button. ArrowUp there opens the menu
    // at its last item, whereas Enter opened it at the first.
    await page.keyboard.press('ArrowUp');
    await expect(item(page, 'Sign out')).toBeFocused();
    await page.keyboard.press('Tab');
    await expect(item(page, 'Sign out')).toBeHidden();
  });

  test('unread messages are counted at the item and at the button', async ({ page }) => {
    await page.goto('site/');
    // One message is already unread when the page loads. The count stands between the label and
    // the initials.
    await expect(profileButton(page)).toHaveAccessibleName('Account 1 MJ');
    await tellMenu(page, "updateUnreadTags({ count: 3 }, 'messages')");
    await expect(profileButton(page)).toHaveAccessibleName('Account 3 MJ');
    await tellMenu(page, "updateUnreadTags({ count: 2 }, 'conditions')");
    await profileButton(page).click();
    await expect(item(page, 'Messages 3')).toBeVisible();
    await expect(item(page, 'Conditions 2')).toBeVisible();
    await tellMenu(page, "updateUnreadTags({ count: 0 }, 'messages')");
    // The string is compared with the whole text, so a remaining 0 would fail here, although the
    // locator would still find "Messages 0".
    await expect(item(page, 'Messages')).toHaveText('Messages');
    // Conditions still count 2 at this point, yet the button shows no number: it counts messages
    // only.
    await expect(profileButton(page)).toHaveAccessibleName('Account MJ');
  });

  test('a new name shows in the initials, and without one there is a picture', async ({ page }) => {
    await page.goto('site/');
    // The spaces must be trimmed and the initials put in capitals: " eva " and "Berg" give EB. The
    // greeting keeps the small letter.
    await tellMenu(page, "updateName(' eva ', 'Berg')");
    await expect(profileButton(page)).toHaveAccessibleName(/EB$/);
    await expect(page.getByText('Welcome, eva')).toBeVisible();
    // A first name of nothing but spaces counts as none, so no initials are left to show.
    await tellMenu(page, "updateName(' ', '')");
    await expect(profileButton(page).locator('.user-thumb')).toHaveClass(/icon-profile/);
  });

  test('the partner’s page marks itself in both menus and greets with the name as it was typed', async ({
    page,
    control,
  }) => {
    const [profile] = await control.records('profile');
    // The name must change before the page is opened. Its tags have to arrive as letters: if they
    // were parsed as markup, the text compared below would lack them.
    await control.changeRecord('profile', profile!._id, { firstName: '<b>Eva</b>' });
    await page.goto(control.openPartner('patient'));
    await expect(page.locator('#tabstrip-greeting')).toHaveText('Hello, <b>Eva</b>!');
    // Also shows that a single entry is marked, because the check fails when the locator finds
    // several elements.
    await expect(page.locator('#custom-tabstrip-menu [aria-current]')).toHaveText('My appointments');
    await profileButton(page).click();
    await expect(item(page, 'My appointments')).toHaveAttribute('aria-current', 'page');
    // One update of the count must reach both menus.
    await tellMenu(page, "updateUnreadTags({ count: 7 }, 'messages')");
    // An array is compared element by element, so there must be exactly two counters, and each
    // must read 7.
    await expect(page.locator('[data-count=messages]')).toHaveText(['7', '7']);
  });

  test('a slow page of the service shows that it is loading until the reader stops it', async ({ page, control }) => {
    // Ten seconds are far more than the 200 ms after which the page stops itself, so the next page
    // is still loading at that moment.
    await control.disturb('/vemora/app', { delay: 10_000 });
    await page.goto(control.openPartner('patient'));
    const messages = page.locator('#custom-tabstrip-menu').getByRole('link', { name: 'Messages' });
    // Playwright can only inspect a page while no other one is loading. So the page itself reports what happens on the
    // console, and stops loading.
    await messages.evaluate((link) => {
      // Reports on each change of the link's class. The first report comes when `menu-loading` is
      // added; `window.stop()` then ends the loading, and the menu has to take the class away
      // again, which gives the second report.
      new MutationObserver(() => {
        const isLoading = link.classList.contains('menu-loading');
        console.log(isLoading ? 'shows loading' : 'shows the end');
        if (isLoading) setTimeout(() => window.stop(), 200);
      }).observe(link, { attributeFilter: ['class'] });
    });
    const tells = (text: string) => page.waitForEvent('console', (message) => message.text() === text);
    // Both waits begin before the click, because a message that came earlier would be missed.
    const told = Promise.all([tells('shows loading'), tells('shows the end')]);
    // The click must not wait for the navigation that it starts, since that one is held up.
    await messages.click({ noWaitAfter: true });
    await told;
  });

  test('the partner’s site signs out with its form', async ({ page, control }) => {
    await page.goto(control.openPartner('patient'));
    await profileButton(page).click();
    await item(page, 'Sign out').click();
    await expect(page.getByRole('link', { name: 'Sign in' })).toBeVisible();
    await expect(profileButton(page)).toHaveCount(0);
  });

  test('who has signed out leaves no messages to read, also when the service can’t say that nobody is signed in', async ({
    page,
    openHome,
  }) => {
    await openHome(page, { hash: '#tabstrip-messages' });
    await expect(page.locator('#tabstrip-messages').getByText('Dr. Paul Martin')).toBeVisible();
    // Set up after the messages have been shown normally, so the 503 meets only the requests that
    // follow. Signing out then has to work without a reply about the user.
    await page.route('**/user-data?*', (route) => route.fulfill({ status: 503 }));
    await page.goto('site/');
    await profileButton(page).click();
    await item(page, 'Sign out').click();
    await expect(page.getByRole('heading', { name: 'Welcome back!' })).toBeVisible();
  });

  test('without its data the page keeps its own entry', async ({ page, control }) => {
    await control.disturb('menu-data', { status: 500 });
    // Starts to listen before the page opens, because the menu may report its failure while the
    // page is still loading.
    const problem = page.waitForEvent('console', (message) => message.text().startsWith('The header menu'));
    await page.goto('site/');
    await problem;
    // The comma makes 0 the value of the expression, so the test gets a plain number back whatever
    // the function returns. The call itself must leave the page's own entry alone when the menu
    // has no data.
    await tellMenu(page, 'updateActiveClasses(), 0');
    await expect(page.locator('#custom-home-menu').getByRole('link')).toHaveText('My health');
  });
});

test('the second menu is a strip of tabs on a phone and a side bar beside a wide page', async ({
  page,
  control,
  isMobile,
}) => {
  await page.goto(control.openPartner('patient'));
  const menu = page.locator('#custom-tabstrip-menu');
  const [first, last] = [menu.getByRole('link').first(), menu.getByRole('link').last()];
  // The whole of the last entry has to be in view, so the strip must fit on a phone without being
  // scrolled.
  await expect(last).toBeInViewport({ ratio: 1 });
  const [from, to] = [(await first.boundingBox())!, (await last.boundingBox())!];
  // Entries of a strip share their upper edge, and entries of a side bar their left edge.
  expect(isMobile ? to.y === from.y : to.x === from.x).toBe(true);
  expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBe(page.viewportSize()!.width);
});

test('texts stay texts, the site’s own markup is used as it is, and prescriptions are counted later', async ({
  page,
}) => {
  const headerMenuItems = [
    { text: '<i>Doctors</i>', url: '/doctors', specialType: 'dosespotNotifications' },
    { menuItemType: 'html', rawHtml: '<em id="own">Call <b>112</b></em>' },
  ];
  // One address serves two replies. The first builds the menu and maps the special type to the
  // label of its count; the one asked for with `additional=true` brings the number later. The 4
  // must end up at the item whose `specialType` is `dosespotNotifications`.
  await page.route('**/specific-menu-data*', (route) =>
    route.fulfill({
      json: route.request().url().includes('additional=true')
        ? { specific: { dosespotNotificationsCount: 4 } }
        : {
            componentsBuildData: { headerMenuItems },
            countLabelsIds: { dosespotNotifications: 'prescriptions' },
            dosespotVisible: true,
          },
    }),
  );
  await page.goto('site/');
  await expect(page.getByRole('link', { name: '<i>Doctors</i> 4' })).toBeVisible();
  expect(await page.locator('#own').innerHTML()).toBe('Call <b>112</b>');
});

test('a visitor gets the way to sign in', async ({ page }) => {
  const problems: string[] = [];
  // Collects console messages of every kind, and from before the page opens, so a mere warning
  // fails the test too.
  page.on('console', (message) => problems.push(message.text()));
  // Must come before the page is opened, so that the page's timers run on the clock that the test
  // moves on.
  await page.clock.install();
  await page.goto('site/');
  await expect(page.getByRole('link', { name: 'Sign in' })).toHaveAttribute('href', '/m-login/');
  // Lets time pass, because the menu waits up to a second for its second container.
  await page.clock.runFor(1200);
  expect(problems).toEqual([]);
});

test('inside the application the menu changes sections and marks the current one', async ({
  page,
  openHome,
  isMobile,
}) => {
  await openHome(page, { hash: '#tabstrip-messages' });
  await expect(page.locator('#tabstrip-messages')).toBeVisible();
  // The flag and the container have to exist before the script is added below. The container is
  // fixed in the corner above everything else, so the application can't cover the button that the
  // test clicks.
  await page.evaluate(() => {
    Object.assign(window, { isVemoraSite: true });
    document.body.insertAdjacentHTML(
      'beforeend',
      '<div id="custom-home-menu" style="position:fixed;top:0;right:0;z-index:99"></div>',
    );
  });
  await page.addScriptTag({ url: '/m/menu.js' });
  await profileButton(page).click();
  // The section came from the address and not from a click in this menu, so the menu must find out
  // by itself which one is open.
  await expect(item(page, /^Messages/)).toHaveAttribute('aria-current', 'page');
  await item(page, 'Account').click();
  await expect(page.locator('#tabstrip-profile')).toBeVisible();
  const sideBarItem = page.locator('#sectionTabStrip').getByRole('link', { name: 'Account' });
  if (isMobile) await expect(sideBarItem).toBeHidden();
  else await expect(sideBarItem).toHaveAttribute('aria-current', 'page');
  await profileButton(page).click();
  // The mark must have moved: were "Messages" still marked as well, the locator would find two
  // elements and fail.
  await expect(page.locator('#custom-home-menu [aria-current]')).toHaveText('Account');
});
