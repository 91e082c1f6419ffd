/*
 * Signs people in through Google, Facebook, Apple and the partner `nobrix`, as existing patients
 * and as newcomers. On the web, `askProvider` catches the provider's window and `choose` enters an
 * address there, while the partner's sign-in happens in the page itself. In the phone's
 * application, simulated plugins return a token, except for Apple, whose page opens in a simulated
 * in-app browser. Newcomers pass through `fillInProfile` before the home page. Init scripts and
 * routes must be set before the page under test is loaded.
 */
import type { Page } from '@playwright/test';
import { newcomerAddress, type OtherProvider, tokenOf } from '../service/providers/people';
import { Control } from './support/control';
import { expect, test } from './support/fixtures';
import { insideThePhone } from './support/phone';
import { openSignIn, untilHome } from './support/sign-in-page';

const names = { google: 'Google', facebook: 'Facebook', apple: 'Apple' };
type NamedProvider = keyof typeof names;
const providers = Object.keys(names) as NamedProvider[];

/**
 * Starts a control whose patient belongs to this provider and returns that patient. The empty
 * default only satisfies the type: `new URL('')` throws, so a base URL must be configured.
 */
const memberOf = async (provider: OtherProvider, baseURL = '') =>
  (await Control.start(new URL(baseURL).origin, { provider })).patient;

/** Simulates somebody who signed in with this provider last. */
const rememberProvider = (page: Page, provider: NamedProvider) =>
  page.addInitScript((name) => {
    // The script runs again on every load, so `??=` keeps a value that the page itself has stored
    // since.
    localStorage.provider ??= name;
  }, provider);

/** Presses the provider's button and resolves with the window that opens. */
async function askProvider(page: Page, provider: NamedProvider): Promise<Page> {
  // The wait must begin before the click, or a window that opens quickly would be missed.
  const opened = page.waitForEvent('popup');
  await page.getByRole('button', { name: `Continue with ${names[provider]}` }).click();
  return opened;
}

async function choose(window: Page, email: string): Promise<void> {
  await window.getByLabel('Another e-mail address').fill(email);
  await window.getByRole('button', { name: 'Continue' }).click();
}

/** Fills in the profile of somebody who has no account here yet. */
async function fillInProfile(page: Page, knownName = ''): Promise<void> {
  const form = page.locator('#essentials');
  // The expected name also makes this a wait: filling starts only once the form shows what the
  // provider passed on, or an empty field.
  await expect(form.getByLabel('First name')).toHaveValue(knownName);
  await form.getByLabel('First name').fill('Nora');
  await form.getByLabel('Last name').fill('Lind');
  await form.getByRole('checkbox').check();
  await form.getByRole('button', { name: 'Create account' }).click();
}

for (const provider of providers) {
  test(`a patient comes back with ${names[provider]}`, async ({ page, baseURL, isMobile }) => {
    const { id, email } = await memberOf(provider, baseURL);
    await rememberProvider(page, provider);
    await openSignIn(page, { query: isMobile ? '' : 'desktop=1' });
    // Closing the provider's window must leave the sign-in page as it was.
    await (await askProvider(page, provider)).close();
    // The second press must open a new window, although the first was closed without an answer.
    await choose(await askProvider(page, provider), email);
    await untilHome(page, id);
  });
}

test('a patient of a partner signs in on its site and comes back', async ({ page, baseURL }) => {
  const { id, email } = await memberOf('nobrix', baseURL);
  await page.addInitScript(() => {
    localStorage.provider ??= 'nobrix';
  });
  await openSignIn(page);
  await page.getByRole('button', { name: 'Sign in', exact: true }).click();
  // `choose` gets the page itself here, because the partner's form replaces the sign-in page
  // instead of opening a window.
  await choose(page, email);
  await untilHome(page, id);
});

test.describe('on one size', () => {
  test.skip(({ isMobile }) => isMobile, 'the size of the page makes no difference');

  for (const provider of providers) {
    test(`somebody new comes with ${names[provider]} and fills in a profile`, async ({ page }) => {
      await rememberProvider(page, provider);
      await openSignIn(page, { query: 'desktop=1' });
      const window = await askProvider(page, provider);
      // The provider's window closes itself after the choice. Both promises start together, so
      // that the close cannot happen before the wait for it.
      await Promise.all([window.waitForEvent('close'), window.getByRole('button', { name: 'New to Vemora' }).click()]);
      // Only Apple sends the name.
      await fillInProfile(page, provider === 'apple' ? 'Nora' : '');
      await untilHome(page);
    });
  }

  test('a provider whose script is missing is said, and works as soon as it comes', async ({ page }) => {
    const scripts = '**/providers/*/library.js';
    // Blocked before the page opens, so that its first attempt to load the libraries fails.
    await page.route(scripts, (route) => route.abort());
    await openSignIn(page);
    const press = (name: string) => page.getByRole('button', { name: `Continue with ${name}` }).click();
    await press('Google');
    await expect(page.getByText('Google services are temporarily down.')).toBeVisible();
    await press('Facebook');
    await expect(page.getByText('An unknown error occurred.')).toBeVisible();
    await page.unroute(scripts);
    // There is no reload in between: the same page must fetch the libraries on a later press.
    // Closing the windows is enough, because their opening shows that the scripts arrived.
    for (const provider of ['google', 'facebook'] as const) await (await askProvider(page, provider)).close();
  });

  test('Google’s own button is one stop of the keyboard', async ({ page }) => {
    await openSignIn(page);
    // A second button inside the place would add a stop, and Tab would then not lead from Google
    // straight to Facebook.
    await expect(page.locator('.place button')).toHaveCount(1);
    await page.getByRole('button', { name: 'Sign in with email' }).focus();
    await page.keyboard.press('Tab');
    await expect(page.getByRole('button', { name: 'Continue with Google' })).toBeFocused();
    await page.keyboard.press('Tab');
    await expect(page.getByRole('button', { name: 'Continue with Facebook' })).toBeFocused();
  });
});

test.describe('in the phone’s application', () => {
  test.skip(({ isMobile }) => !isMobile, 'a phone');

  /** Adds the phone's plugins for signing in, which return the token of one person. */
  async function addPlugins(page: Page, token: string): Promise<void> {
    await page.addInitScript((idToken) => {
      type Done = (answer: object) => void;
      // Stands in for the in-app browser's event source. The context listener below sends
      // `loadstart` to it, and `listen` hands the page just the event's detail, as a plugin
      // callback would receive it.
      const browser = new EventTarget();
      const listen = (name: string, handler: Done) =>
        browser.addEventListener(name, (event) => handler((event as CustomEvent).detail));
      const InAppBrowser = {
        open(address: string) {
          // With `noopener` the new page has no link to its opener, so the application can learn
          // its addresses only through the `loadstart` events. `close` merely raises `exit`; the
          // real window stays open.
          window.open(address, '_blank', 'noopener');
          return { addEventListener: listen, close: () => browser.dispatchEvent(new CustomEvent('exit')) };
        },
      };
      const googleplus = {
        logout: (done: () => void) => done(),
        login: (_options: object, done: Done) => done({ idToken }),
      };
      // Facebook's answer carries the token as `accessToken` inside `authResponse`, whereas
      // Google's plugin returns `idToken` directly.
      const login = (_permissions: string[], done: Done) => done({ authResponse: { accessToken: idToken } });
      Object.assign(window, {
        inAppBrowser: browser,
        cordova: { InAppBrowser },
        plugins: { googleplus },
        facebookConnectPlugin: { login },
      });
    }, token);
    // The native shell reports each address that its in-app browser opens.
    page.context().on('page', (window) => {
      window.on('framenavigated', async (frame) => {
        const tell = (url: string) =>
          (window as unknown as { inAppBrowser: EventTarget }).inAppBrowser.dispatchEvent(
            new CustomEvent('loadstart', { detail: { url } }),
          );
        // Runs in the application's page, not in the new window, because the listeners are
        // registered there.
        await page.evaluate(tell, frame.url());
      });
    });
  }

  for (const provider of providers)
    for (const who of ['a patient', 'somebody new'])
      test(`${who} signs in with ${names[provider]}`, async ({ page, baseURL }) => {
        // A newcomer has no id yet. The missing id later decides that the profile form has to be
        // filled in.
        const { id, email } =
          who === 'a patient' ? await memberOf(provider, baseURL) : { id: undefined, email: newcomerAddress() };
        await insideThePhone(page);
        // The plugins have to be in place before `goto`, since init scripts affect only later
        // loads.
        await addPlugins(page, tokenOf(provider, email));
        await rememberProvider(page, provider);
        await page.goto('m/login.en.html');
        // Only Apple opens a page here. The wait starts before the press and is awaited after it;
        // for the other two the plugin answers at once.
        const browser = provider === 'apple' ? page.context().waitForEvent('page') : undefined;
        await page.getByRole('button', { name: `Continue with ${names[provider]}` }).click();
        if (browser) await choose(await browser, email);
        if (!id) await fillInProfile(page);
        await untilHome(page, id);
      });
});

test('a response page runs nothing that came in the answer', async ({ page, baseURL, isMobile }) => {
  test.skip(isMobile, 'the size of the page makes no difference');
  const { origin } = new URL(baseURL!);
  // Written raw into a script, this token would end that script and start its own, which would set
  // a global variable. Inside the textarea it is plain text, so the form posts it unchanged.
  const token = '</script><script>isForeign = true</script>';
  await page.setContent(
    `<form method="post" action="${origin}/apple-code"><textarea name="id_token">${token}</textarea><button></form>`,
  );
  await page.getByRole('button').click();
  await page.waitForURL((url) => url.pathname === '/apple-handover');
  // The token must arrive complete in the hash, so the next check cannot pass merely because the
  // markup was dropped.
  expect(decodeURIComponent(new URL(page.url()).hash)).toBe(`#token=${token}`);
  expect(await page.evaluate(() => 'isForeign' in window)).toBe(false);
});
