/*
 * Drives the patient's apps through the page: finding, installing, using and removing them, and
 * reaching them by a link, a tab or a doctor's details. Most tests open the profile and work in
 * the app's own view, while the service's records are read or changed through `control` to compare
 * them with the screen. Faults, foreign layouts and shifted clocks are set up before the page
 * opens, because the page reads them while it loads. News reaches an open page in two steps, first
 * the changed record and then a push.
 */
import type { Page } from '@playwright/test';
import { partnerApp } from './partner-app';
import { openChildConversation } from './support/child-conversation';
import { expect, test } from './support/fixtures';

/**
 * Matches only the start of the name, so the tile is still found when a count of news follows it.
 */
const diary = (page: Page) => page.getByRole('button', { name: /^Blood pressure diary/ });
const back = (page: Page) => page.getByRole('link', { name: 'Back' }).click();

test('an app is found, agreed to, installed with a specialist, used and removed', async ({ page, openHome }) => {
  await openHome(page, { hash: '#tabstrip-profile' });
  await page.getByRole('button', { name: 'Add app' }).click();
  await page.getByRole('button', { name: 'Smoke-free', exact: true }).click();
  const install = page.locator('#protocol-info').getByRole('button', { name: 'Install: Smoke-free' });
  await install.click();
  // Leaves the agreement once without consent. The second press on the same button shows that
  // turning back neither installs the app nor blocks a later attempt.
  await page.getByRole('dialog').getByRole('button', { name: 'Back' }).click();
  await install.click();
  await page.getByRole('dialog').getByRole('button', { name: 'I agree' }).click();
  await page.getByRole('button', { name: /Ivan Petrov/ }).click();

  await page.locator('#tabstrip-profile').getByRole('button', { name: 'Smoke-free 1 new' }).click();
  const app = page.locator('#show-protocol');
  await app.getByRole('button', { name: 'I want to smoke' }).click();
  await expect(app).toContainText('Cravings resisted: 1');
  await expect(app.getByRole('button', { name: /Ivan Petrov/ })).toBeVisible();

  await app.getByRole('button', { name: 'Uninstall' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Uninstall' }).click();
  const question = page.getByRole('alertdialog');
  await expect(question).toContainText('uninstall Smoke-free? Everything recorded in it will be lost.');
  // Removal takes two confirmations: the dialog's own button, then this question, which warns of
  // the loss of data.
  await question.getByRole('button', { name: 'OK' }).click();
  await expect(diary(page)).toBeVisible();
  // The diary is awaited first, because a count of zero would also hold while the profile's tiles
  // are not drawn yet.
  await expect(page.getByRole('button', { name: /^Smoke-free/ })).toHaveCount(0);
});

test('what was entered in an app isn’t lost by a step back or a lost line, and is there after a reload', async ({
  page,
  control,
  isMobile,
  openHome,
}) => {
  test.skip(!isMobile, 'once is enough');
  await openHome(page, { hash: '#tabstrip-profile' });
  await diary(page).click();
  // The diary must say whose it is, because a mother can have one for her daughter as well.
  await expect(page.locator('#show-protocol .profile-indicator')).toContainText('You');
  await page.getByRole('button', { name: 'Add a measurement' }).click();
  const pages = page.locator('#protocol-pages');
  const upper = pages.getByLabel('Upper value');
  await upper.fill('163');
  await back(page);
  // Going back from the first page with a value entered raises a question, and the answer "Stay"
  // has to leave 163 in its field.
  await page.getByRole('alertdialog').getByRole('button', { name: 'Stay' }).click();
  await pages.getByLabel('Lower value').fill('97');
  await pages.getByRole('button', { name: 'Next' }).click();
  // From the second page, a step back leads to the first page and not out of the form, so no
  // question is answered here.
  await back(page);
  await expect(upper).toHaveValue('163');

  // Starts from the first page of the form, since "Next" has to be pressed before "Save" is there.
  // That is why the failed attempt must lead back to the first page before this can run again.
  const save = async () => {
    await pages.getByRole('button', { name: 'Next' }).click();
    await pages.getByRole('button', { name: 'Save' }).click();
  };
  const last = page.locator('#show-protocol .value');
  const readings = async () => {
    const [profile] = await control.records('profile');
    const { bloodPressure, oldBloodPressure } = profile as { bloodPressure?: object; oldBloodPressure?: object };
    // Counts the reading in both fields together, so a duplicate is noticed wherever it is stored.
    // Splitting at one match gives two parts, and 2 - 1 is 1; without a match there is one part,
    // which gives 0. A missing field becomes null in the JSON and adds nothing.
    return JSON.stringify([bloodPressure, oldBloodPressure]).split('"systolic":163').length - 1;
  };
  // Loses the request of the first attempt to save. The form must then come back with its values,
  // and neither the record nor the list may show the reading.
  await control.disturb('addProtocolItems', { drop: true });
  await save();
  await page.getByRole('alertdialog').getByRole('button').click();
  await expect(upper).toHaveValue('163');
  expect(await readings()).toBe(0);
  await expect(last).not.toHaveText('163/97 mmHg');
  await save();
  await expect(last).toHaveText('163/97 mmHg');
  // Exactly one reading must be stored after two attempts. A lost attempt that was repeated in the
  // background as well would make it two.
  await expect.poll(readings).toBe(1);

  // Opens the page anew, so the value can no longer come from what the earlier page held in
  // memory.
  await openHome(page, { hash: '#tabstrip-profile' });
  await diary(page).click();
  await expect(last).toHaveText('163/97 mmHg');
  // The measurement must be among the vital signs as well.
  await back(page);
  await page.locator('#profile-vitals').click();
  await expect(page.locator('#vitalsList')).toContainText('163/97');
});

test('a partner’s app with a bundled script works, and its news are counted, though the clock is five minutes ahead', async ({
  page,
  control,
  isMobile,
  openHome,
}) => {
  test.skip(isMobile, 'once is enough');
  const meta = await partnerApp();
  // The page's clock is replaced before the application loads. The news item below is dated by the
  // clock of the test, so to the page it seems five minutes old.
  await page.clock.install({ time: Date.now() + 5 * 60_000 });
  await page.route('**/installedProtocols', async (route) => {
    const response = await route.fetch();
    const [installed] = await response.json();
    // Keeps the first installed app's record but gives it the partner's `meta`, so the page runs
    // the bundled app under an installation that the service knows. Other installed apps are left
    // out of the reply.
    await route.fulfill({ response, json: [{ ...installed, meta }] });
  });
  await openHome(page, { hash: '#tabstrip-profile' });
  const tile = page.getByRole('button', { name: /^Every day/ });
  // An image that has not loaded, or can't be, has a natural width of 0, so this proves that the
  // icon was really decoded.
  await expect.poll(() => tile.locator('img').evaluate((icon: HTMLImageElement) => icon.naturalWidth)).toBe(180);

  await tile.click();
  const app = page.locator('#show-protocol');
  for (const [exercise, minutes] of [
    ['Swimming', '20'],
    ['Walking', '45'],
  ] as const) {
    await app.getByRole('button', { name: exercise }).click();
    await page.getByLabel(exercise).fill(minutes);
    await page.getByRole('button', { name: 'Save' }).click();
  }
  // A list of patterns demands exactly two sections in this order: Walking stands first, although
  // Swimming was entered first.
  await expect(app.locator('section')).toHaveText([/Walking\s*45 min today/, /Swimming\s*20 min today/]);
  await expect(app).not.toContainText('This binding is unknown');
  await app.getByRole('button', { name: 'Set a goal' }).click();
  await page.getByLabel('Goal').fill('An hour a day');
  await page.getByRole('button', { name: 'Set' }).click();
  await expect(app.locator('output')).toHaveText('An hour a day');
  await back(page);

  const [installed] = await control.records('installedProtocol');
  const news = { id: 'n1', type: 'notification', unread: true, dateCreated: new Date().toISOString() };
  await control.changeRecord('installedProtocol', installed!._id, { serverItems: [news] });
  // The push comes after the change of the record, so that a page which asks for news upon it
  // finds the item already there.
  await control.push({ type: 'protocolNotification' });
  await expect(tile).toContainText('1');
});

test('an app with faults goes on after a press that fails, and lets the patient out', async ({
  page,
  isMobile,
  openHome,
}) => {
  test.skip(!isMobile, 'once is enough');
  await page.route('**/installedProtocols', async (route) => {
    const response = await route.fetch();
    const [installed] = await response.json();
    installed.meta.preloads = ['lost.svg'];
    // Holds three separate faults. The picture doesn't exist, the button calls something
    // undefined, and the paragraph reads a property of something undefined. The paragraph is drawn
    // only once there is a weight, so the app opens normally and breaks later, when it is drawn
    // again.
    installed.meta.layout = `<img :src="getResUrl('lost.svg')" alt=""><input aria-label="Weight" data-bind="value: protocol.weight">
      <p v-if="protocol.weight">{{ nobody.knows }}</p><button type="button" @click="nobody()">Fail</button>`;
    await route.fulfill({ response, json: [installed] });
  });
  await openHome(page, { hash: '#tabstrip-profile' });
  await diary(page).click();
  // Waiting starts before the press, because an error thrown during the click would otherwise be
  // missed.
  const failure = page.waitForEvent('pageerror');
  await page.getByRole('button', { name: 'Fail' }).click();
  await failure;
  await page.getByLabel('Weight').fill('80');
  // Leaving the field makes the browser report the change. The weight then brings in the faulty
  // paragraph, and "Retry" must take the place of the broken app.
  await page.getByLabel('Weight').blur();
  await expect(page.getByRole('button', { name: 'Retry' })).toBeVisible();
  await back(page);
  await expect(diary(page)).toBeVisible();
});

test('a link leads into an app, and news of it are counted', async ({ page, context, baseURL, control, openHome }) => {
  // The cookie has to exist before the page opens, as no hash or press leads to the app here.
  await context.addCookies([{ name: 'appRequest-protocol', value: 'blood-pressure', url: baseURL! }]);
  await openHome(page);
  await expect(page.locator('#show-protocol .value')).toBeVisible();
  await back(page);
  // Makes sure that no 1 is on the tile beforehand, so the 1 expected at the end can only come
  // from the news.
  await expect(diary(page)).not.toContainText('1');

  const [installed] = await control.records('installedProtocol');
  const news = { id: 'n1', type: 'notification', unread: true, dateCreated: new Date().toISOString() };
  await control.changeRecord('installedProtocol', installed!._id, { serverItems: [news] });
  await control.push({ type: 'protocolNotification' });
  await expect(diary(page)).toContainText('1');
});

test('a doctor’s apps lead to what they are about', async ({ page, isMobile, openHome }) => {
  test.skip(isMobile, 'once is enough');
  await openHome(page, { hash: '#tabstrip-profile' });
  await page.getByRole('button', { name: 'My specialists' }).click();
  await page.getByRole('button', { name: /Anna Weber/ }).click();
  const doctor = page.locator('#doctor-details');
  // This app isn't installed and leads to its description, whereas the diary below is installed
  // and offers to be opened.
  await doctor.getByRole('button', { name: /Smoke-free/ }).click();
  await expect(page.locator('#protocol-info')).toContainText('The first three weeks are the hardest.');
  await back(page);
  await doctor.getByRole('button', { name: /Blood pressure diary/ }).click();
  await page.getByRole('button', { name: 'Open: Blood pressure diary' }).click();
  await expect(page.locator('#show-protocol .value')).toBeVisible();
});

test('an app can have a tab of its own, a link into it, and a device whose clock is a day ahead', async ({
  page,
  baseURL,
  context,
  control,
  openHome,
}) => {
  await page.clock.install({ time: Date.now() + 86_400_000 });
  await page.route('**/config.js', async (route) => {
    const response = await route.fetch();
    // The key is written with a hyphen, but the link and the tab's id use the form healthyBack.
    // The name holds one text for each language, of which the English one is expected on the
    // button.
    const tab = { key: 'healthy-back', name: 'en: My back, de: Mein Rücken', icon: 'M12 3v18' };
    const settings = `window.tabProtocols = [${JSON.stringify(tab)}];`;
    await route.fulfill({ response, body: `${await response.text()}\n${settings}` });
  });
  // Loses the first installation, which the tab starts by itself when it opens, so the patient has
  // to press "Retry" before the exercises appear.
  await control.disturb('installProtocol', { drop: true });
  await context.addCookies([{ name: 'appRequest-protocol', value: 'tab-healthyBack', url: baseURL! }]);
  await openHome(page, { hash: '#tabstrip-profile' });
  const tab = page.locator('#tabstrip-healthyBack');
  await tab.getByRole('button', { name: 'Retry' }).click();
  await tab.getByRole('button', { name: 'I have done it' }).first().click();
  // The entry must count for today even though the page's today is the service's tomorrow.
  await expect(tab).toContainText('Today 1/3');
  // Leaves for another conversation and returns, to see that the tab still opens and still has its
  // count.
  await openChildConversation(page, control);
  await page.goBack();
  await page.getByRole('button', { name: 'Profile', exact: true }).click();
  await page.getByRole('button', { name: 'My back' }).click();
  await expect(tab).toContainText('Today 1/3');
});
