/*
 * Checks that the page stays true to its history, its user and the server while tabs are hidden,
 * connections fail and sessions change. The tests reach into the page through onPage, which runs
 * small functions against its global objects, and expectAt compares four signs of where the page
 * stands. Control changes records and sessions behind the page's back. Many tests call hasStarted
 * before such a change, because a page that isn't listening yet would miss it. Further tabs are
 * opened in the same browser context, so they share cookies and storage with the first.
 */
import type { Page } from '@playwright/test';
import type { User } from '../src/shell/user/user';
import { untilAtRest } from './support/at-rest';
import { Control } from './support/control';
import { expect, test } from './support/fixtures';
import { insideThePhone } from './support/phone';
import { loseOnce, SIGN_IN_LINK } from './support/sign-in-page';
import { turnTab } from './support/tab';

/**
 * Describes just those globals of the page that the tests touch. It is a promise to the compiler,
 * and nothing checks it when the tests run.
 */
interface HomePage {
  vemo: User;
  $ss: { currentSection: string; getCurrentSectionView(): string; switchToSection(section: string): void };
  // biome-ignore lint/suspicious/noExplicitAny: scripts of editions have no types
  $vs: any;
}

/**
 * Sends the function to the page as source text and calls it there with window. It therefore can't
 * use variables from around it; what it needs must come through value, which has to survive JSON.
 * Without a value, the text ends in "(window, undefined)". The type of the result is merely
 * asserted.
 */
const onPage = <Result, Value>(page: Page, read: (home: HomePage, value: Value) => Result, value?: Value) =>
  page.evaluate(`(${read})(window, ${JSON.stringify(value)})`) as Promise<Result>;

/** Expects that the visible view, the address, the current section and the selected tab agree. */
async function expectAt(page: Page, view: string) {
  // The locator must match a single element, so this also waits until a view that is being left
  // has got its class.
  await expect(page.locator('.view:not(.is-left)')).toHaveAttribute('id', view);
  await expect(page).toHaveURL(new RegExp(`#${view}$`));
  await expect.poll(() => onPage(page, ({ $ss }) => $ss.getCurrentSectionView())).toBe(`#${view}`);
  // Read only after the view has settled. With a letter open, the view is "#view-letter", but the
  // section is still the one beneath it, and its tab must stay selected.
  const section = await onPage(page, ({ $ss }) => $ss.currentSection);
  await expect(page.locator('#sectionTabStrip [aria-current]')).toHaveAttribute('data-section', section);
}

/** Opens a view above the current section, as the script of an edition does. */
const openLetter = (page: Page) =>
  onPage(page, ({ $vs }) => {
    // Has to be defined in here, because onPage carries over nothing from outside. The result has
    // the shape of a loaded module with a default export.
    const screen = async () => ({ default: { render: () => 'A letter' } });
    // The first test opens the letter twice on the same page, so it is registered only if it isn't
    // known yet.
    if (!$vs.getViewElementId('letter')) $vs.register('letter', '#view-letter', { screen, transition: 'slide:left' });
    $vs.navigateToView('letter', {});
  });

const pressTab = (page: Page, section: string) => page.locator(`#sectionTabStrip [data-section=${section}]`).click();

/** Waits until the page receives events. From then on, it notices when its tab is hidden or shown. */
const hasStarted = (control: Control) => expect.poll(() => control.listeners()).toBeGreaterThan(0);

test('wherever the patient goes, the page stands where the history says', async ({ page, openHome }) => {
  await openHome(page);
  await expectAt(page, 'tabstrip-search');
  await pressTab(page, 'messages');
  await expectAt(page, 'tabstrip-messages');
  await openLetter(page);
  await expectAt(page, 'view-letter');
  await page.goBack();
  await expectAt(page, 'tabstrip-messages');
  // The letter was closed, so going forward must not open it again.
  await page.evaluate('history.forward()');
  // The page already stands at the messages, so the check below would pass before going forward
  // had any effect. Waiting for rest gives a wrongly reopened letter the time to appear.
  await untilAtRest(page);
  await expectAt(page, 'tabstrip-messages');
  await pressTab(page, 'profile');
  await expectAt(page, 'tabstrip-profile');
  await page.goBack();
  await expectAt(page, 'tabstrip-messages');
  await page.goForward();
  await expectAt(page, 'tabstrip-profile');
  await openLetter(page);
  await expectAt(page, 'view-letter');
  // The letter was registered by a script while the page ran, so a reloaded page doesn't know it
  // and must fall back to the section beneath. Going back once then has to reach the messages.
  await page.reload();
  await expectAt(page, 'tabstrip-profile');
  await page.goBack();
  await expectAt(page, 'tabstrip-messages');
});

test('a link of the site leads to its section once, and its message lies above', async ({
  page,
  context,
  openHome,
}) => {
  // The cookie names the section to which the link leads. It has to be there before the page
  // opens.
  await context.addCookies([{ name: 'preloadSection', value: 'messages', url: 'http://127.0.0.1' }]);
  await page.addInitScript(() => Object.assign(window, { initialMessage: { message: 'Your address is confirmed.' } }));
  await openHome(page);
  await expectAt(page, 'tabstrip-messages');
  await page.getByRole('alertdialog', { name: 'Alert' }).getByRole('button').click();
  await pressTab(page, 'profile');
  // Nothing in this test removes the cookie, and still the reload must stay at the profile that
  // the patient chose instead of leading to the messages again.
  await page.reload();
  await expectAt(page, 'tabstrip-profile');
});

test('the link of a share shows the profile to somebody without an account', async ({ page, control }) => {
  const [share] = await control.records('share');
  // The address asks for the messages on purpose. A visitor with a share must get the profile all
  // the same.
  await page.goto(`shares/${share!._id}#tabstrip-messages`);
  await expect(page.locator('#tabstrip-profile')).toBeVisible();
  await expect(page.locator('#sectionTabStrip')).toBeHidden();
  await expect(page.getByRole('button', { name: 'Settings' })).toBeHidden();
  // Only the language of the loaded fonts may be stored, because it says nothing about the person.
  const kept = await page.evaluate(() => Object.keys(localStorage));
  expect(kept.filter((key) => key !== 'fontLanguage')).toEqual([]);
});

test.describe('the tab', () => {
  test.skip(({ isMobile }) => isMobile, 'the size of the page makes no difference');

  test('comes back to what changed meanwhile, and makes up for a lost connection', async ({
    page,
    context,
    openHome,
    control,
  }) => {
    await openHome(page);
    await hasStarted(control);
    const knownDate = () => onPage(page, ({ vemo }) => vemo.dates.activeConditions);
    const [condition] = await control.records('condition');
    // Each call writes the same name, "Cold". The tests therefore watch the date of the
    // conditions, which has to move on even if the content is equal.
    const change = () => control.changeRecord('condition', condition!._id, { name: 'Cold' });

    await turnTab(page, 'hidden');
    // Taken while the tab is hidden and before the change, so that a later difference can only
    // come from catching up.
    const before = await knownDate();
    await change();
    await turnTab(page, 'visible');
    await expect.poll(knownDate).not.toBe(before);

    await turnTab(page, 'hidden');
    await change();
    await context.setOffline(true);
    // Listening starts before the tab is shown, because the request may fail right after that.
    const failed = page.waitForEvent('requestfailed', (request) => request.url().includes('/user-data'));
    await loseOnce(page, '**/user-data*');
    await turnTab(page, 'visible');
    // The attempt must have failed before the connection returns. Otherwise the page might succeed
    // at once, and the test would say nothing about making up for a loss.
    await failed;
    const behind = await knownDate();
    await context.setOffline(false);
    await expect.poll(knownDate).not.toBe(behind);

    // The page must also catch up if its tab has stayed visible.
    const seen = await knownDate();
    await context.setOffline(true);
    await change();
    await context.setOffline(false);
    await expect.poll(knownDate).not.toBe(seen);
  });

  test('shows the new user when somebody else has signed in beside it', async ({
    page,
    context,
    openHome,
    control,
  }) => {
    await openHome(page);
    await hasStarted(control);
    await turnTab(page, 'hidden');
    const other = await Control.start(new URL(page.url()).origin);
    // A tab of the same context shares its cookies, so signing in here also replaces the session
    // of the first tab.
    const secondTab = await context.newPage();
    await secondTab.goto(other.openAddress('/m/?desktop=1'));
    await secondTab.waitForURL('**/m/**');
    await turnTab(page, 'visible');
    // While the page reloads, reading from it can throw or vemo can be missing. Both count as "not
    // yet", and the polling goes on.
    await expect.poll(() => onPage(page, ({ vemo }) => vemo?.id).catch(() => '')).toBe(other.patient.id);
    await expectAt(page, 'tabstrip-search');
  });

  test("stores nothing of somebody else's under the name of the last user", async ({
    page,
    context,
    openHome,
    control,
  }) => {
    await openHome(page);
    await hasStarted(control);
    const other = await Control.start(new URL(page.url()).origin);
    const { name, value } = other.patient.cookie;
    // Reloads the page as the last user, but with the session of another one and without cached lists.
    await page.addInitScript(() => {
      // The script runs at each start of a document. The mark in the session storage outlives the
      // reload, so the cached lists are removed once and whatever is stored later remains for the
      // check at the end.
      if (location.pathname !== '/m/' || sessionStorage.isSecondStart) return;
      sessionStorage.isSecondStart = 'true';
      for (const key of Object.keys(localStorage)) if (key.includes('Conditions')) localStorage.removeItem(key);
    });
    // A cookie with the same name and origin replaces the session of the last user, while the
    // local storage still belongs to that user.
    await context.addCookies([{ name, value, url: new URL(page.url()).origin }]);
    // Delays the user data until the lists have arrived, so the page can't know yet whose they are.
    const lists = page.waitForResponse('**/api/v1/condition/**');
    await page.route('**/user-data?*', async (route) => {
      await lists;
      await route.continue();
    });
    await page.reload();
    await page.waitForURL('**/m-login/**');
    // Proves that lists of the other user did arrive. Without this, the empty result below could
    // simply mean that there was nothing to store.
    expect((await lists).ok()).toBe(true);
    const kept = await page.evaluate(() => Object.keys(localStorage).filter((key) => key.includes('Conditions')));
    // The keys of cached lists begin with the id of their user, so none may begin with that of the
    // last one.
    expect(kept.filter((key) => key.startsWith(control.patient.id))).toEqual([]);
  });

  test('leaves at once when somebody signs in or out in another window, whatever was typed', async ({
    page,
    context,
    openHome,
    control,
  }) => {
    await openHome(page, { hash: '#tabstrip-profile' });
    await hasStarted(control);
    await page.getByRole('button', { name: 'Edit' }).first().click();
    await page.getByLabel('First name').fill('Marthe');
    // Keeps the page open if the browser asks whether to leave it, so that the test fails. Nobody may be asked here:
    // the next user wouldn't know what the question is about.
    page.on('dialog', (dialog) => dialog.dismiss());
    const other = await Control.start(new URL(page.url()).origin);
    const second = await context.newPage();
    await second.goto(other.openAddress('/m/?desktop=1'));
    await expect.poll(() => onPage(page, ({ vemo }) => vemo?.id).catch(() => '')).toBe(other.patient.id);
    // The page has started again for the other user and must be listening before the session ends,
    // or it would miss the news.
    await hasStarted(other);
    // Opening this address ends the session. Nothing has been typed since the page changed its
    // user, and it goes to the sign-in page; in the next test, where something was typed, it stays
    // and is covered.
    await second.goto(SIGN_IN_LINK);
    await page.waitForURL('**/m-login/**');
  });

  test('shows nothing when its user has signed out beside it, and keeps what was typed for them', async ({
    page,
    context,
    openHome,
    control,
  }) => {
    await openHome(page, { hash: '#tabstrip-profile' });
    await hasStarted(control);
    await page.getByRole('button', { name: 'Edit' }).first().click();
    const name = page.getByLabel('First name');
    await name.fill('Marthe');
    const second = await context.newPage();
    await second.goto(SIGN_IN_LINK);

    const cover = page.getByRole('main', { name: 'Session expired. Please sign in again.' });
    await expect(cover).toBeFocused();
    // The visible text of the whole page may have three lines, those of the cover. Hidden elements
    // don't count in innerText, and empty lines are dropped.
    const expectNothingElse = async () =>
      expect((await page.locator('body').innerText()).split('\n').filter(Boolean)).toHaveLength(3);
    await expectNothingElse();
    // Three ways to another view that don't need a press on the page: the address, the history and
    // a script. None may bring anything out from under the cover.
    for (const open of ["location.hash = '#tabstrip-messages'", 'history.back()', "$ss.switchToSection('messages')"]) {
      await page.evaluate(open);
      await untilAtRest(page);
      await expectNothingElse();
    }

    const opening = page.waitForEvent('popup');
    // The cover has the focus, so one Tab reaches its button, and Enter opens the window for
    // signing in.
    await page.keyboard.press('Tab');
    await page.keyboard.press('Enter');
    const signIn = await opening;
    await signIn.getByRole('textbox', { name: 'Password' }).fill(control.patient.password);
    // The window closes by itself after signing in. Waiting starts together with the key, so that
    // a quick close isn't missed.
    await Promise.all([signIn.waitForEvent('close'), signIn.keyboard.press('Enter')]);
    await expect(cover).toBeHidden();
    // The same field still holds the text, and the update below shows that it can be saved with
    // the new session.
    await expect(name).toHaveValue('Marthe');
    await page.getByRole('button', { name: 'Update' }).click();
    await expect(page.getByRole('heading', { name: 'Marthe Jensen' })).toBeVisible();
  });

  test('shows new messages also where a proxy holds back the news of them', async ({ page, openHome, control }) => {
    // The clock must be replaced before the page opens, so that the timers of the page depend on
    // it.
    await page.clock.install();
    // A handler that neither answers nor aborts leaves the request hanging, like a proxy that
    // passes nothing on.
    await page.route('**/sse?*', () => {});
    await openHome(page, { hash: '#tabstrip-messages' });
    await page.locator('#tabstrip-messages .thread-row').first().click();
    const messages = page.locator('#doctor-thread .message-block');
    await expect(messages.first()).toBeVisible();
    await control.doctorWrites({ fields: { message: 'Are you better?' }, isSilent: true });
    // Each attempt moves the clock of the page on by one minute and then gives the message two
    // seconds of real time to appear. How many minutes it takes is left open.
    await expect(async () => {
      await page.clock.fastForward('01:00');
      await expect(messages.last()).toContainText('Are you better?', { timeout: 2000 });
    }).toPass();
  });

  test('leads to the sign-in page when the session has ended', async ({ page, openHome, control }) => {
    await openHome(page);
    await hasStarted(control);
    await turnTab(page, 'hidden');
    await control.signOut();
    await turnTab(page, 'visible');
    await page.waitForURL('**/m-login/**');
  });
});

test('a phone that started without a connection catches up as soon as there is one', async ({
  page,
  isMobile,
  openHome,
  control,
}) => {
  test.skip(!isMobile, 'A browser asks at each start.');
  await insideThePhone(page);
  await page.addInitScript(() => Object.defineProperty(navigator, 'connection', { value: { type: 'none' } }));
  // The browser itself stays connected; just the user data fails. That is why the "online" event
  // has to be sent by hand below.
  await page.route('**/user-data?*', (route) => route.abort());
  await openHome(page);
  await expect(page.getByText('You are currently offline.')).toBeVisible();
  await page.unroute('**/user-data?*');
  await page.evaluate(() => dispatchEvent(new Event('online')));
  // Aborted requests don't reach the server, so the first one that is counted must come from after
  // the event.
  await expect.poll(async () => (await control.received('/user-data')).length).toBeGreaterThan(0);
});

test('what a screen throws is reported', async ({ page, openHome, control }) => {
  await openHome(page);
  await hasStarted(control);
  await onPage(page, ({ $vs }) => {
    // The function is defined inside the page for the same reason as in openLetter. It throws only
    // when the view is rendered, after the module has loaded.
    const render = () => {
      throw new Error('a broken screen');
    };
    $vs.register('broken', '#view-broken', { screen: async () => ({ default: { render } }) });
    $vs.navigateToView('broken', {});
  });
  const reports = () => control.received('/trackClientError');
  await expect.poll(async () => JSON.stringify(await reports())).toContain('a broken screen');
});

test('a press whose part of the page doesn’t arrive says so, and the next one works', async ({ page, openHome }) => {
  const part = /case-entries.*js/;
  await page.route(part, (route) => route.abort());
  await openHome(page, { hash: '#tabstrip-messages' });
  const press = () => page.getByRole('button', { name: 'Send new case' }).click();
  await press();
  const message = page.getByRole('alertdialog');
  await expect(message).toContainText('There was a problem while loading. Please try again.');
  await message.getByRole('button', { name: 'OK' }).click();
  await page.unroute(part);
  // The same press has to ask for the part again. If the page remembered the failed loading, it
  // would show the message a second time.
  await press();
  await expect(page.locator('#send-case-help')).toBeVisible();
});
