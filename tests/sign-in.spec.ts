/*
 * Signs patients in through the form and by links, and checks where they land and whether the
 * session lasts. The usual path is enterEmail, then enterPassword, because the password view
 * follows the e-mail view, and then a wait for the home page with the id of the expected patient.
 * Some tests disturb this path with lost connections, repeated key presses or steps back. Others
 * enter it by a link, or with an account that the browser already remembers, and then begin at the
 * password.
 */
import type { Page } from '@playwright/test';
import type { TestPatient } from '../service/control/contract';
import { Control } from './support/control';
import { expect, test } from './support/fixtures';
import { insideThePhone, raiseOnPhone } from './support/phone';
import {
  acceptTerms,
  countRequests,
  expectHome,
  loseOnce,
  OFFLINE,
  openSignIn,
  untilHome,
} from './support/sign-in-page';

/**
 * Just the two fields that the form needs, so a test can also pass a copy of its patient with a
 * wrong password.
 */
type Account = Pick<TestPatient, 'email' | 'password'>;

/**
 * Leaves the waiting to the caller, because what follows depends on the address and on the
 * connection.
 */
async function enterEmail(page: Page, { email }: Account): Promise<void> {
  await page.getByLabel('Continue with email').fill(email);
  await page.getByRole('button', { name: 'Sign in with email' }).click();
}

async function enterPassword(page: Page, { password }: Account): Promise<void> {
  await page.getByRole('textbox', { name: 'Password' }).fill(password);
  // A name also matches as a part of a longer one, so without `exact` this would find "Sign in
  // with email" too.
  await page.getByRole('button', { name: 'Sign in', exact: true }).click();
}

test('neither a step back from the home page, nor a bookmark of the sign-in page, nor one that is still open signs anybody out', async ({
  context,
  page,
  patient,
}) => {
  // Both pages share the cookies and the localStorage of the context, but each has its own
  // sessionStorage. This one is opened before the sign-in, so it still shows the form when the
  // other page gets the session.
  const other = await context.newPage();
  await openSignIn(other);
  await openSignIn(page);
  await enterEmail(page, patient);
  await enterPassword(page, patient);
  await page.waitForURL('**/m/**');
  await untilHome(page, patient.id);
  await expect(page.getByRole('heading', { level: 1, name: 'Find a specialist' })).toBeVisible();
  await page.evaluate(() => history.back());
  // Right after the step back, the address can still be that of the home page, and waiting for the
  // address alone would succeed at once. The load of a new document shows that the step has really
  // happened.
  await page.waitForEvent('domcontentloaded');
  await page.waitForURL('**/m/**');
  await expect(page.getByRole('heading', { level: 1, name: 'Find a specialist' })).toBeVisible();
  await untilHome(page, patient.id);
  for (const bookmark of ['m-login/', 'm-login/?noredirect=true']) {
    await page.goto(bookmark);
    await page.waitForURL('**/m/**');
    await untilHome(page, patient.id);
  }
  // Puts the open page into the state of somebody who waits for a code. The sessionStorage
  // survives the reload, so the page starts with this entry and has to remove it.
  await other.evaluate(() => sessionStorage.setItem('emailVerificationWaiting', 'true'));
  await other.reload();
  await untilHome(other, patient.id);
  // The page must no longer wait for a code, because the patient is signed in.
  expect(await other.evaluate(() => sessionStorage.getItem('emailVerificationWaiting'))).toBeNull();
});

test('a copy of the page that the browser kept begins anew', async ({ page, isMobile }) => {
  test.skip(isMobile, 'the size of the page makes no difference');
  await openSignIn(page);
  const email = page.getByLabel('Continue with email');
  await email.fill('ann@example.com');
  // Browsers set `persisted` when they bring back a page from their back/forward cache. The event
  // is sent by hand, so the test doesn't depend on whether the browser keeps the page.
  await page.evaluate(() => void dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true })));
  await expect(email).toHaveValue('');
});

test('a patient signs in with e-mail and password, and is greeted the next time', async ({ page, patient }) => {
  await openSignIn(page);
  await enterEmail(page, patient);
  // The password view has to stay open after the refusal: the next call fills the same field
  // without entering the e-mail address again.
  await enterPassword(page, { ...patient, password: 'Wrong-password1' });
  await expect(page.getByText('Email or password is incorrect')).toBeVisible();
  await enterPassword(page, patient);
  await page.waitForURL('**/m/**');
  await untilHome(page, patient.id);

  // Neither the private key nor the password may be stored in plain text.
  const stored = await page.evaluate(() => JSON.stringify({ ...localStorage, ...sessionStorage }));
  expect(stored).not.toContain(patient.securityKey.privateKey);
  expect(stored).not.toContain(patient.password);

  await openSignIn(page);
  await expect(page.getByRole('heading', { name: 'Welcome back!' })).toBeVisible();
  await expect(page.getByText(patient.email)).toBeVisible();
});

test('a connection lost at any step is said once, and the same button goes on', async ({ page, patient, isMobile }) => {
  test.skip(isMobile, 'the size of the page makes no difference');
  await openSignIn(page);
  // A locator searches anew whenever it is used. The checks for a count of 1 therefore also fail
  // if a second message is added to the first.
  const lost = page.getByText(OFFLINE);

  await loseOnce(page, '**/checkAmazonAccount');
  await enterEmail(page, patient);
  await expect(lost).toHaveCount(1);
  await enterEmail(page, patient);
  await expect(page.getByText('Please enter your password for')).toBeVisible();
  // One request is lost in each round, so the password is entered three times: twice in this loop,
  // and once more below, when nothing is lost. The second round also needs the request of the
  // first one to work again.
  for (const step of ['**/identity', '**/auth/amazon*']) {
    await loseOnce(page, step);
    await enterPassword(page, patient);
    await expect(lost).toHaveCount(1);
  }
  await enterPassword(page, patient);
  await page.waitForURL('**/m/**');
});

test('whoever presses again while the home page is on its way signs in once', async ({ page, patient }) => {
  const isHome = (url: URL) => url.pathname === '/m/';
  // Will hold the function that resolves the promise below. The empty one satisfies the compiler,
  // which can't tell that the promise assigns `open` at once.
  let open = () => {};
  const opening = new Promise<void>((resolve) => {
    open = resolve;
  });
  // Holds back the home page until `open` is called. Meanwhile the sign-in page stays on the
  // screen and still receives the keys.
  await page.route(isHome, async (route) => {
    await opening;
    await route.continue();
  });
  await openSignIn(page);
  await enterEmail(page, patient);
  await page.getByRole('textbox', { name: 'Password' }).fill(patient.password);
  const exchanges = countRequests(page, '/auth/amazon');
  // The wait begins before the key is pressed, because a request that has already been sent would
  // be missed.
  const leaving = page.waitForRequest((request) => isHome(new URL(request.url())));
  await page.keyboard.press('Enter');
  await leaving;
  // These presses fall between the request for the home page and its reply. The first press has
  // made the one exchange that is allowed, so the count has to stay at 1.
  for (let press = 0; press < 3; press++) await page.keyboard.press('Enter');
  open();
  await expectHome(page);
  expect(exchanges()).toBe(1);
});

test.describe('links', () => {
  test.skip(({ isMobile }) => isMobile, 'the size of the page makes no difference');

  test('a sign-in goes on to the page that asked for it, but to no other site', async ({ page, patient }) => {
    // `%5C` is a backslash, which browsers read like a slash in web addresses. Behind another
    // slash it would begin the name of a host, so the sign-in has to end at /m/ instead.
    await openSignIn(page, { query: 'target_page=%5Cevil.example' });
    await enterEmail(page, patient);
    await enterPassword(page, patient);
    await page.waitForURL((url) => url.pathname === '/m/');
    await openSignIn(page, { query: `target_page=${encodeURIComponent('/terms/terms/en')}` });
    // The browser remembers the patient from the first sign-in, so this one begins at the
    // password.
    await enterPassword(page, patient);
    await page.waitForURL('**/terms/terms/en');
  });

  test('the link of a partner leads home, and to what it is for once the session has ended', async ({
    page,
    control,
    openHome,
    patient,
  }) => {
    const link = `m-login/?target_page=${encodeURIComponent('/terms/terms/en')}`;
    await openHome(page);
    await page.goto(link);
    await untilHome(page, patient.id);
    // Leaves the home page first, which would notice the end of the session as well.
    await page.goto('site/');
    // Ends the session through the control and not in the page. The browser still remembers the
    // patient, and the link then asks for the password at once.
    await control.signOut();
    await page.goto(link);
    await enterPassword(page, patient);
    await page.waitForURL('**/terms/terms/en');
  });

  test('who comes for something special begins at the profile', async ({ page, patient }) => {
    await openSignIn(page, { query: 'startMode=book' });
    await enterEmail(page, patient);
    await enterPassword(page, patient);
    await page.waitForURL('**/m/?desktop=1*');
    await expect(page.locator('#tabstrip-profile')).toBeVisible();
  });

  test('the link of an e-mail opens the profile that waits for its owner', async ({ page, baseURL }) => {
    const { origin } = new URL(baseURL!);
    // `isWaiting` is given at the start of a control, so this test starts its own instead of
    // taking the one of the fixtures.
    const control = await Control.start(origin, { isWaiting: true });
    const { id: userId, email } = control.patient;
    const otherCodeData = { isActivation: true, profile: { userId, name: 'Martha', email } };
    // Asks for the mail directly, with the id of the waiting profile in the data of the code. The
    // last check expects the same id, so the link has to open this profile and not a new one.
    await page.request.post(`${origin}/api/v1/sendCode`, { data: { email, otherCodeData } });
    await page.goto(`email-verified/${await control.codeFor()}`);
    await page.getByRole('textbox', { name: 'Password', exact: true }).fill('Good-Health-2');
    await page.getByRole('textbox', { name: 'Repeat password' }).fill('Good-Health-2');
    await page.getByRole('button', { name: 'Continue' }).click();
    await acceptTerms(page);
    // The site redirects to the home page, and adds the parameter for large screens.
    await page.waitForURL('**/m/?desktop=1*');
    await untilHome(page, userId);
  });

  test('a link of a partner signs in on the phone, and one step back does not sign out', async ({
    page,
    control,
    patient,
  }) => {
    await insideThePhone(page);
    await page.goto('m/login.en.html');
    await expect(page.getByLabel('Continue with email')).toBeVisible();
    const path = `/app-request/auth/${await control.partnerToken()}`;
    await raiseOnPhone(page, 'openAppLink', { path, params: {} });
    const home = '**/m/home.en.html*';
    await page.waitForURL(home);
    await untilHome(page, patient.id);
    // The start page leads on by itself, so its address lasts only a moment. The wait begins
    // before the step back, and ends at "commit", because the next navigation may cut off the
    // load.
    const start = page.waitForURL('**/m/index.html', { waitUntil: 'commit' });
    await page.evaluate(() => history.back());
    await start;
    await page.waitForURL(home);
    await untilHome(page, patient.id);
  });

  test('the browser buttons lead through the views, and past those that were closed', async ({ page, patient }) => {
    await openSignIn(page);
    await enterEmail(page, patient);
    const password = page.getByText('Please enter your password for');
    await expect(password).toBeVisible();
    await page.goBack();
    await expect(page.getByLabel('Continue with email')).toBeVisible();
    await page.goForward();
    // The step back has closed the password view, so the step forward must not show it again. The
    // patient stays at the e-mail field and enters the address anew.
    await expect(page).toHaveURL(/#login-main$/);
    await expect(page.getByLabel('Continue with email')).toBeVisible();
    await enterEmail(page, patient);
    await expect(password).toBeVisible();
    // The password view is open at this point, but a reload begins at the e-mail field again.
    await page.reload();
    await expect(page.getByLabel('Continue with email')).toBeVisible();
  });
});
