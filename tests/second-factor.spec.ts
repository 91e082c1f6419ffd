/*
 * Walks through the pages that turn a second factor on, ask for it and turn it off again. The
 * helpers each carry out one step, and the tests join them in the order in which the pages ask.
 * Codes for the authenticator app are computed from the key that the page shows, while codes of
 * text messages are read through `control`. A finished change ends at the "Welcome back!" page, so
 * many steps are followed by another sign-in, which shows whether the account now asks for a code.
 */
import type { Page } from '@playwright/test';
import scan from 'jsqr';
import { authenticatorCode } from '../service/identity';
import type { Control } from './support/control';
import { expect, test } from './support/fixtures';
import { openSettings, row } from './support/settings';
import { expectHome, openSignIn } from './support/sign-in-page';

/**
 * Without `exact`, Playwright ignores case and accepts a part of the name, so a longer label could
 * match as well.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const welcomeBack = (page: Page) => page.getByRole('heading', { name: 'Welcome back!' });
const codeField = (page: Page) => page.getByRole('textbox', { name: 'Enter 6-digit code' });

async function openFactors(page: Page): Promise<void> {
  await openSettings(page);
  await row(page, 'Two-factor authentication').click();
}

/** Stores these requests for the sign-in page and opens it, as the settings do. */
async function askFor(page: Page, requests: Record<string, object>): Promise<void> {
  // Needs an open page of the site, because the storage belongs to its origin; the tests call
  // `openHome` first. The function runs in the browser and can't see variables of the test, so the
  // requests are handed over as an argument.
  await page.evaluate((given) => {
    // Each request gets an entry of its own: `{ smsMfa: { checked: true } }` is stored under
    // `smsMfa` as `checked` and the present time. The time comes from the clock of the page, which
    // one test replaces.
    for (const [key, request] of Object.entries(given))
      localStorage.setItem(key, JSON.stringify({ ...request, date: Date.now() }));
    localStorage.setItem('countryCode', '+359');
  }, requests);
  await openSignIn(page);
}

async function enterPassword(page: Page, control: Control): Promise<void> {
  await page.getByRole('textbox', { name: 'Password' }).fill(control.patient.password);
  await page.keyboard.press('Enter');
}

/**
 * The box is set in either case, so its state before doesn't matter. Enter is pressed on the field
 * itself, because setting the box can move the focus away. A missing code passes the compiler, but
 * makes `fill` fail.
 */
async function enterCode(page: Page, code: string | undefined, isTrusted = true): Promise<void> {
  await codeField(page).fill(code!);
  await page.getByRole('checkbox', { name: "Don't ask again on this device" }).setChecked(isTrusted);
  await codeField(page).press('Enter');
}

/** Resolves with the address that the camera of a phone would read from the QR code. */
async function scanCode(page: Page): Promise<URL> {
  const SIZE = 400;
  // Whatever size the image has, it is drawn as a square of 400 by 400 pixels, the size that the
  // scanner is told.
  const pixels = await page.getByRole('img', { name: 'QR' }).evaluate((image, size) => {
    const drawing = new OffscreenCanvas(size, size).getContext('2d')!;
    drawing.drawImage(image as HTMLImageElement, 0, 0, size, size);
    // Four bytes for each pixel make 640,000 numbers. They cross from the browser to the test as a
    // plain array and become a byte array again there.
    return [...drawing.getImageData(0, 0, size, size).data];
  }, SIZE);
  // The scanner returns null if it finds no code, and the test then fails here.
  return new URL(scan(Uint8ClampedArray.from(pixels), SIZE, SIZE)!.data);
}

async function copyKey(page: Page): Promise<string> {
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write']);
  await button(page, 'Copy').click();
  // The new label tells that the page is done with copying. Reading at once could bring what the
  // clipboard held before.
  await expect(button(page, 'Copied')).toBeVisible();
  return page.evaluate(() => navigator.clipboard.readText());
}

/** Resolves with a list of everything that the pages write into the browser's storage, even if they remove it again. */
async function followStorage(page: Page): Promise<string[]> {
  const written: string[] = [];
  // Must be called before the first page opens, because the script below runs only in documents
  // loaded afterwards. The list is returned while still empty and grows as pages write.
  await page.exposeFunction('tellWritten', (text: string) => void written.push(text));
  await page.addInitScript(() => {
    const { tellWritten } = globalThis as unknown as { tellWritten(text: string): void };
    // The original is kept before it is replaced, or else the new function would call itself
    // without end. The replacement is no arrow function, because `this` must be the storage that
    // is written to, be it local or for the session.
    const { setItem } = Storage.prototype;
    Storage.prototype.setItem = function (key, text) {
      tellWritten(`${key}: ${text}`);
      setItem.call(this, key, text);
    };
    const { put } = IDBObjectStore.prototype;
    IDBObjectStore.prototype.put = function (...given) {
      // The text holds the value together with its key, if one is given, so a search also finds
      // something deep inside an object.
      tellWritten(JSON.stringify(given));
      return put.apply(this, given);
    };
  });
  return written;
}

/** Finds tokens of the identity service. They begin with a Base64 text of a JSON object. */
const TOKEN = /eyJ[\w-]+\./;

test('an authenticator app is added in the settings, asked for at the sign-in, and removed', async ({
  page,
  control,
  openHome,
  isMobile,
}) => {
  test.slow();
  const appSwitch = page.getByRole('switch', { name: 'Authentication app' });
  const confirm = (name: string) => page.getByRole('alertdialog').getByRole('button', { name }).click();
  const written = await followStorage(page);
  await openHome(page);
  await openFactors(page);
  await appSwitch.click();
  await expect(page.getByRole('heading', { name: 'Sign in to setup two-factor authentication' })).toBeVisible();
  await enterPassword(page, control);
  await expect(page.getByRole('heading', { name: 'Your key' })).toBeVisible();
  // On a phone, the authenticator app is on the same device, so there is nothing to scan.
  await expect(page.getByText('Scan the QR code')).toBeVisible({ visible: !isMobile });
  // Either way the result is the bare key, from which the test computes codes as an app would.
  const secret = isMobile ? await copyKey(page) : (await scanCode(page)).searchParams.get('secret')!;
  await button(page, 'Enter 6-digit code').click();
  await enterCode(page, '000000', false);
  await expect(page.getByText('Incorrect code')).toBeVisible();
  // Entered with a blank in the middle, as the app shows the code.
  await enterCode(page, authenticatorCode(secret).replace(/^.../, '$& '), false);
  await button(page, 'Done').click();

  // The patient must sign in once more: the home page needs the keys of the account, which only an ordinary sign-in
  // brings.
  await expect(welcomeBack(page)).toBeVisible();
  await enterPassword(page, control);
  // Entered with the device trusted, which the revocation below has to undo.
  await enterCode(page, authenticatorCode(secret));
  await expect(appSwitch).toBeChecked();
  // Shows that the recording works. Otherwise the empty list expected next could just mean that
  // nothing was recorded.
  expect(written).toContain('fromMfa: true');
  expect(written.filter((text) => text.includes(secret) || TOKEN.test(text))).toEqual([]);

  // The trusted device confirms this with the password alone. At the sign-in that follows it must
  // enter a code again, which shows that the trust is gone.
  await button(page, 'Revoke all').click();
  await confirm('Revoke all');
  await enterPassword(page, control);
  await expect(welcomeBack(page)).toBeVisible();
  await enterPassword(page, control);
  await enterCode(page, authenticatorCode(secret), false);
  await expect(page.getByText('No trusted devices')).toBeVisible();

  await appSwitch.click();
  await confirm('Turn off');
  await enterPassword(page, control);
  // The code before was entered without trust, so turning the factor off takes a code too.
  // Afterwards the password is enough.
  await enterCode(page, authenticatorCode(secret), false);
  await expect(welcomeBack(page)).toBeVisible();
  await enterPassword(page, control);
  await expect(appSwitch).not.toBeChecked();
});

test.describe('on one size', () => {
  test.skip(({ isMobile }) => isMobile, 'The size of the page makes no difference.');

  test('text messages guard the account, except on a trusted device, until they are turned off', async ({
    page,
    control,
    openHome,
  }) => {
    test.slow();
    // Waits for the page that asks for the code, because by then the message should have been
    // sent. Asked earlier, `control` might not know the new code yet.
    const sentCode = async () => {
      await expect(page.getByRole('heading', { name: 'Enter login code' })).toBeVisible();
      return control.codeFor();
    };
    await openHome(page);
    await askFor(page, { smsMfa: { checked: true } });
    await enterPassword(page, control);
    // Typed as people write it at home. The blank, the hyphen and the leading zero must go and the
    // country's prefix must come, which gives +359888123456.
    await page.getByRole('textbox', { name: 'Phone number' }).fill('0888 123-456');
    await page.keyboard.press('Enter');
    await enterCode(page, await sentCode(), false);
    await expect(page.getByText('+359888123456')).toBeVisible();
    await button(page, 'Done').click();

    await expect(welcomeBack(page)).toBeVisible();
    await enterPassword(page, control);
    await enterCode(page, await sentCode());
    await expectHome(page);
    // The same browser signs in again, now without a code, because the one before was entered with
    // the device trusted.
    await openSignIn(page);
    await enterPassword(page, control);
    await expectHome(page);

    await askFor(page, { revokeDevices: {} });
    await expect(page.getByRole('heading', { name: 'Sign in to revoke all your devices' })).toBeVisible();
    await enterPassword(page, control);
    await expect(welcomeBack(page)).toBeVisible();

    await askFor(page, { smsMfa: { checked: false } });
    await enterPassword(page, control);
    await enterCode(page, await sentCode(), false);
    await expect(welcomeBack(page)).toBeVisible();
    await enterPassword(page, control);
    await expectHome(page);
  });

  test('after a change the settings wait for the page that stays', async ({ page, openHome }) => {
    await openHome(page);
    await page.evaluate(() => Object.assign(localStorage, { fromMfa: 'true', vemoraSection: 'profile' }));
    // Delays the start page, to which desktop browsers are redirected.
    await page.route(
      (url) => url.pathname === '/',
      async (route) => {
        await new Promise((resolve) => setTimeout(resolve, 1500));
        await route.continue();
      },
    );
    // Waits just for the start of the reply, because the redirect would interrupt a wait for the
    // whole page.
    await page.goto('m/', { waitUntil: 'commit' });
    await page.waitForURL(({ search }) => search === '?desktop=1', { waitUntil: 'commit' });
    await expect(page.getByRole('switch', { name: 'Authentication app' })).toBeVisible();
  });

  test('who cancels or goes back changes nothing', async ({ page, control, openHome }) => {
    await openHome(page);
    await askFor(page, { softwareTokenMfa: { checked: true } });
    await button(page, 'Cancel').click();
    await expect(welcomeBack(page)).toBeVisible();

    await askFor(page, { softwareTokenMfa: { checked: true } });
    await enterPassword(page, control);
    await expect(page.getByRole('heading', { name: 'Set up two-factor authentication' })).toBeVisible();
    await page.getByRole('link', { name: 'Back' }).click();
    await expect(welcomeBack(page)).toBeVisible();
    // Here the password alone must lead home: a setup left halfway mustn't have turned anything
    // on.
    await enterPassword(page, control);
    await expectHome(page);
    expect(await control.received('updateMfaStatus')).toEqual([]);
  });

  test('a new text message takes the place of the one before', async ({ page, control, openHome }) => {
    await openHome(page);
    // Installed before the sign-in page opens, so that its timers and the date of the request
    // follow the same clock.
    await page.clock.install();
    await askFor(page, { smsMfa: { checked: true } });
    await enterPassword(page, control);
    await page.getByRole('textbox', { name: 'Phone number' }).fill('+359 888 123 456');
    await page.keyboard.press('Enter');
    const sendAgain = button(page, 'Send again');
    await sendAgain.click();
    await expect(page.getByText('We just sent you the code, please wait a while')).toBeVisible();
    // Read while the first message is still the latest; the second press has sent nothing.
    const firstCode = await control.codeFor();
    // Skips a little more than ten seconds without really waiting. The same button that has just
    // asked for patience now sends a message.
    await page.clock.fastForward(10_001);
    await sendAgain.click();
    await expect(page.getByText('Code sent')).toBeVisible();
    await enterCode(page, firstCode);
    await expect(page.getByText('Incorrect code')).toBeVisible();
    await enterCode(page, await control.codeFor());
    await expect(page.getByRole('heading', { name: 'Two-factor authentication is on' })).toBeVisible();
    await expect(page.getByText('+359888123456')).toBeVisible();
    await expect(page.getByText("On this device you won't be asked for a code.")).toBeVisible();
  });
});
