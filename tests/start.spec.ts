/*
 * Starts the application under good and bad conditions, and checks that it opens or says what is
 * wrong. The conditions are set up before the start that they concern: routes that cut, damage or
 * hold back files, scripts that change functions of the browser, and replies that the control
 * disturbs. The outcome is read from the overlay #app-starting, from alerts and dialogs, and from
 * the tabs that show that the home page is there. Where a new try is possible, the test first ends
 * the disturbance and then presses "Try again".
 */
import { expect, test } from './support/fixtures';
import { insideThePhone } from './support/phone';
import { SIGN_IN_LINK } from './support/sign-in-page';

test.skip(({ isMobile }) => !isMobile, 'The start is the same on every screen.');

test('the first start on a phone leads to the sign-in page in the language of the phone', async ({ page }) => {
  // A language with a region. The address has no region, so "de-AT" has to lead to login.de.html.
  await insideThePhone(page, 'de-AT');
  await page.goto('m/index.html');
  await page.waitForURL('**/m/login.de.html');
  await expect(page.getByRole('heading', { level: 1, name: 'Anmelden' })).toBeVisible();
});

test('a later start on a phone opens the home page of the user', async ({ page, control, patient }) => {
  // The user and the phone differ in their language, so the address home.bg.html shows that the
  // user's language was taken.
  await control.change({ language: 'bg' });
  await insideThePhone(page, 'en');
  // Storage belongs to an origin, so something of the site has to be open before it can be filled.
  // An icon does this without starting the application.
  await page.goto('m/icons/icon.svg');
  await page.evaluate(({ session, securityKey }) => {
    localStorage.vemoIsSocialUser = 'true';
    localStorage.sessionCookie = session;
    // Storage keeps text. Without `JSON.stringify`, the key would end up as "[object Object]".
    localStorage.securityKey = JSON.stringify(securityKey);
  }, patient);
  await page.goto('m/index.html');
  await page.waitForURL('**/m/home.bg.html**');
  await expect(page.locator('#tabstrip-search')).toBeVisible();
});

test('a private key that a phone can’t get is reported, and the sign-in page opens', async ({ page }) => {
  await insideThePhone(page);
  await page.goto('m/icons/icon.svg');
  // Leaves a user on the phone but no private key, so the start has to ask for the key. The route
  // below makes this request fail.
  await page.evaluate(async () => {
    const reply = await fetch(`/user-data-mobile/${encodeURIComponent('{"language":"en"}')}`);
    localStorage.vemoCurrentUser = JSON.stringify((await reply.json()).user);
  });
  await page.route('**/identity', (route) => route.abort());
  // The report may be sent while the page is still loading, so the wait for it begins before the
  // page is opened.
  const report = page.waitForRequest('**/trackClientError');
  await page.goto('m/index.html');
  expect((await report).postDataJSON()).toMatchObject({
    errorMessage: expect.stringContaining('getCredentials'),
    page: 'home',
  });
  await page.waitForURL('**/m/login.en.html**');
});

const parts: [string, RegExp][] = [
  ['scripts', /assets\/shared-.*js/],
  ['styles', /assets\/shared~.*css/],
  ['settings', /config\.js/],
];
for (const [what, files] of parts)
  test(`a page whose ${what} do not arrive says so, and starts at the next try`, async ({ page, openHome }) => {
    // The files stay cut off until `unroute`. After that, the button alone has to start the page,
    // without another call of `openHome`.
    await page.route(files, (route) => route.abort());
    await openHome(page);
    await expect(page.getByRole('alert')).toContainText('There is a problem with your internet connection.');
    await page.unroute(files);
    await page.getByRole('button', { name: 'Try again' }).click();
    await expect(page.locator('#tabstrip-search')).toBeVisible();
    await expect(page.locator('#app-starting')).toBeHidden();
  });

test('a page that can’t be drawn says so', async ({ page, openHome }) => {
  await page.addInitScript(() => {
    const { createElement } = Document.prototype;
    Document.prototype.createElement = function (this: Document, name: string) {
      if (name === 'ion-app') throw new Error('Not here');
      // The original function needs the document as `this` and would throw without it. Other
      // elements are still made in the usual way.
      return createElement.call(this, name);
    } as typeof createElement;
  });
  await openHome(page);
  await expect(page.getByRole('alert')).toContainText('Something went wrong.');
});

for (const [address, script] of [
  ['/m/', /assets\/home\.en-/],
  [SIGN_IN_LINK, /assets\/LoginMainScreen-.*js/],
] as const)
  test(`a damaged file of ${address}, which the browser keeps, comes anew at the next try`, async ({
    context,
    page,
  }) => {
    const overlay = page.locator('#app-starting');
    // While this is true, half of the file is cut off. The first request that asks for a new copy
    // sets it to false, and from then on the file arrives whole.
    let isKept = true;
    // With a route, the browser caches nothing. So a header marks the requests with which the page asks for a new copy.
    await page.addInitScript(() => {
      const { fetch } = window;
      window.fetch = (file, request) =>
        fetch(file, request?.cache === 'reload' ? { ...request, headers: { anew: 'yes' } } : request);
    });
    await page.route(script, async (route) => {
      const response = await route.fetch();
      if (route.request().headers().anew) isKept = false;
      const body = await response.text();
      // Passing the response on keeps its status and its headers, so the browser sees a success.
      // For a file of 1000 characters, the first 500 arrive, and the script breaks off in the
      // middle.
      await route.fulfill({ response, body: isKept ? body.slice(0, body.length / 2) : body });
    });
    await page.goto(address, { waitUntil: 'commit' });
    await expect(overlay).toContainText('Something went wrong.');
    // The next try now fails for another reason. The overlay has to say so, and must not go on
    // showing the earlier text.
    await context.setOffline(true);
    await page.getByRole('button', { name: 'Try again' }).click();
    await expect(overlay).toContainText('There is a problem with your internet connection.');
    await context.setOffline(false);
    await page.getByRole('button', { name: 'Try again' }).click();
    await expect(overlay).toBeHidden();
    await expect(page.getByRole('heading', { level: 1 }).first()).toBeVisible();
  });

test('a fault in the settings of a clinic alarms nobody on a slow line', async ({ page, control }) => {
  // Lets the test move the timers of the page forward, so that the five seconds below needn't
  // really pass.
  await page.clock.install();
  await page.route('**/config.js', async (route) => {
    const response = await route.fetch();
    // Reading `name` of something undefined throws. The line stands at the end, so the settings
    // before it have already taken effect.
    await route.fulfill({ response, body: `${await response.text()}\nwindow.missing.name;` });
  });
  let arrive = () => {};
  const arrived = new Promise<void>((resolve) => {
    arrive = resolve;
  });
  // Holds back the script of the home page until `arrive` is called, as a slow line would.
  await page.route(/assets\/home\.en-/, async (route) => {
    await arrived;
    await route.continue();
  });
  const fault = page.waitForEvent('pageerror');
  // Returns as soon as the document begins to arrive. A wait for the whole page would never end,
  // because the script is released only further below.
  await page.goto(control.openAddress('/m/'), { waitUntil: 'commit' });
  await fault;
  await page.clock.runFor(5000);
  // The fault has happened, and the script is still on its way. Neither may bring up the alert,
  // since the page can still start.
  await expect(page.getByRole('alert')).toBeHidden();
  arrive();
  await expect(page.locator('#tabstrip-search')).toBeVisible();
});

/** HTML with pictures and styles of a clinic. One of each is missing, and one never arrives. */
const ownFiles = ['missing', 'slow']
  .map((name) => `<img src="/m/${name}.png"><link rel="stylesheet" href="/m/${name}.css">`)
  .join('');

for (const address of ['/m/', SIGN_IN_LINK])
  test(`${address} starts without the files of a clinic that are missing or never come`, async ({ control, page }) => {
    await page.route('**/config.js', async (route) => {
      const response = await route.fetch();
      // The added line puts the pictures and styles into the body. It does nothing where `window`
      // has no document.
      const body = `${await response.text()}\nwindow.document?.body.insertAdjacentHTML('beforeend', '${ownFiles}');`;
      await route.fulfill({ response, body });
    });
    // Neither answers nor passes on the request, so these files stay pending for the whole test.
    await page.route('**/m/slow.*', () => {});
    await page.route('**/m/missing.css', (route) => route.fulfill({ status: 404, contentType: 'text/css' }));
    // These waits begin before the page is opened, so that no reply is missed. The route below
    // needs both before it lets the script through.
    const answers = ['png', 'css'].map((type) => page.waitForResponse(`**/m/missing.${type}`));
    // Delays the page's script until the replies about missing files are there, as on a slow connection.
    await page.route(/assets\/(home|login)\.en-/, async (route) => {
      await Promise.all(answers);
      await route.continue();
    });
    await page.goto(control.openAddress(address), { waitUntil: 'commit' });
    await expect(page.locator('#app-starting')).toBeHidden();
    await expect(page.getByRole('heading', { level: 1 }).first()).toBeVisible();
  });

test('a first visit asks for the user and for the directory once', async ({ page, openHome }) => {
  const asked: string[] = [];
  page.on('request', (request) => {
    // Without a match, the empty array leaves `question` undefined, and the request isn't counted.
    // The question mark in the pattern keeps out addresses such as /user-data-mobile/.
    const [, question] = /(user-data|verifiedDoctorsData)\?/.exec(request.url()) ?? [];
    if (question) asked.push(question);
  });
  // Blocks the event stream: once it is open, the page looks for what it has missed.
  await page.route('**/sse?*', () => {});
  await openHome(page);
  // This button appears only after both replies.
  await expect(page.getByRole('button', { name: 'Cardiology' })).toBeVisible();
  // Sorted, because the order of the two requests doesn't matter. A repeated one would add a third
  // entry and fail the check.
  expect(asked.sort()).toEqual(['user-data', 'verifiedDoctorsData']);
});

test('a font that does not arrive worries nobody', async ({ page, openHome }) => {
  const uncaught: Error[] = [];
  page.on('pageerror', (error) => uncaught.push(error));
  const font = page.waitForEvent('requestfailed', (request) => request.url().includes('.woff2'));
  await page.route(/\.woff2/, (route) => route.abort());
  await openHome(page);
  // The error list means nothing before the font has failed, so the test waits for that first.
  await font;
  await expect(page.locator('#app-starting')).toBeHidden();
  expect(uncaught).toEqual([]);
});

test('a service that is down is named when nothing is known of the user', async ({ page, control, openHome }) => {
  // Fails several times, because the browser itself repeats the request.
  await control.disturb('/user-data?', { drop: true, times: 9 });
  // Runs before the scripts of the page, so the page finds nothing kept under this name that it
  // could show instead of the missing reply.
  await page.addInitScript(() => localStorage.removeItem('vemo'));
  await openHome(page);
  await expect(page.getByRole('alertdialog')).toContainText('You are currently offline.');
});

for (const refreshData of ['false', 'true'])
  test(`a service that does not answer is named beside what the device has kept, fresh data wanted: ${refreshData}`, async ({
    page,
    control,
    openHome,
  }) => {
    await control.disturb('/user-data?', { status: 503, times: 9 });
    // The function runs in the page and can't see the variables of the test, so the value is
    // handed over as an argument.
    await page.addInitScript((value) => {
      localStorage.refreshData = value;
    }, refreshData);
    await openHome(page);
    await expect(page.locator('.popup')).toContainText('There was a problem while loading.');
    // Unlike a device that knows nothing of the user, this one still shows the home page beside
    // the message.
    await expect(page.locator('#tabstrip-search')).toBeVisible();
  });

/**
 * Each entry has the end of a title, a function that spoils the storage, and the text expected in
 * the dialog. The functions are turned into text and run in the page, so they must not use
 * anything from outside themselves.
 */
const refusals: [string, () => void, RegExp][] = [
  [
    'is full',
    () => {
      // Reading still works in this case. Just the writing fails, with the error that a browser
      // throws when there is no room.
      Storage.prototype.setItem = () => {
        throw new DOMException('full', 'QuotaExceededError');
      };
    },
    /no room left/,
  ],
  [
    'is blocked',
    () => {
      const get = () => {
        throw new DOMException('Access is denied', 'SecurityError');
      };
      // The getter throws as soon as the name is read from `window`, so code fails here even
      // before it calls a method of the storage.
      for (const name of ['localStorage', 'sessionStorage', 'indexedDB'])
        Object.defineProperty(window, name, { get, configurable: true });
    },
    /can't be opened here/,
  ],
];
for (const [state, refuse, message] of refusals)
  test(`the application starts in a browser whose storage ${state}, and says what that means`, async ({
    page,
    openHome,
  }) => {
    // Puts the source of the function into the script and calls it there. The condition leaves the
    // storage of pages at other addresses as it is.
    await page.addInitScript(`if (location.pathname === '/m/') (${refuse})()`);
    await openHome(page);
    await expect(page.getByRole('alertdialog')).toContainText(message);
    // The message must not be the end: once it is closed, the tabs have to work.
    await page.getByRole('alertdialog').getByRole('button').click();
    await page.locator('#sectionTabStrip [data-section=profile]').click();
    await expect(page.locator('#tabstrip-profile')).toBeVisible();
  });

for (const address of ['m/', 'm-login/'])
  test(`${address} works in a browser that refuses every call of its storage`, async ({ page, openHome }) => {
    // This first start still has a working storage. The script is added afterwards, so it takes
    // effect with the next page that is opened.
    await openHome(page);
    await page.addInitScript(() => {
      const refuse = () => {
        throw new DOMException('Access is denied', 'SecurityError');
      };
      // Here the storage itself can be reached, but its methods throw. `key` and, below, `length`
      // are refused as well, so going through the entries fails too.
      for (const method of ['getItem', 'setItem', 'removeItem', 'key'] as const) Storage.prototype[method] = refuse;
      Object.defineProperty(Storage.prototype, 'length', { get: refuse });
      indexedDB.open = refuse;
    });
    await page.goto(address);
    await expect(page.locator('#app-starting')).toBeHidden();
    await expect(page.getByText("can't keep data for this site")).toBeVisible();
  });
