/*
 * Follows a patient from the first page through the search to a doctor, to help or to the booking
 * partner, and compares what is shown with what was sent. Each locator at the top stands for one
 * view or its cards, and lastQuery supplies the search that the server received. Several tests go
 * back as well as forward, and expect the earlier view to be usable with its choices kept. The
 * last test collects requests, console messages and reports, and looks through them for the
 * patient's data.
 */
import type { Page, Request } from '@playwright/test';
import type { Control } from './support/control';
import { expect, test } from './support/fixtures';

const landing = (page: Page) => page.locator('#tabstrip-search');
const search = (page: Page) => page.locator('#find-doctor');
const cards = (page: Page) => search(page).locator('li button');
const details = (page: Page) => page.locator('#found-verified-doctor');

/**
 * Searches for hospitals go to the same path, so they are left out: after a search for doctors and
 * then one for hospitals, this returns the first. It returns undefined while there is none.
 */
const lastQuery = async (control: Control) => {
  const queries = await control.received('/searchDoctors');
  return queries.map(({ body }) => body as { doctorType?: string }).findLast((body) => body.doctorType !== 'hospital');
};

test('from the first page to a doctor, by specialty and by name', async ({ page, openHome, control }) => {
  await openHome(page);
  await landing(page).getByRole('button', { name: 'Cardiology' }).click();
  await expect(cards(page).first()).toContainText('Cardiology');
  // Needs no poll, because the card above is drawn from the answer to this query.
  expect(await lastQuery(control)).toMatchObject({ location: 'bg', specialty: 3 });
  await cards(page).first().click();
  await expect(details(page).getByRole('heading', { level: 2 }).first()).toBeVisible();
  await page.goBack();
  // A trial click waits until the card can be pressed but doesn't open the details, so the next
  // goBack leads from the list to the first page.
  await cards(page).first().click({ trial: true });
  await page.goBack();

  await landing(page).getByRole('button', { name: 'Search by name' }).click();
  // The field must have the focus already.
  await expect(page.locator('#searchDoctorByName_find-doctor')).toBeFocused();
  // Typed on the keyboard, because fill would focus the field itself and hide a lost focus.
  await page.keyboard.type('anna web');
  await expect(cards(page)).toHaveText([/Dr\. Anna Weber/]);
  await cards(page).click();
  await expect(details(page)).toContainText('Dr. Anna Weber');
});

test.describe('on one size', () => {
  test.skip(({ isMobile }) => isMobile, 'the size of the page makes no difference');

  test('other specialties are found by a part of their name, and stay one step behind', async ({ page, openHome }) => {
    await openHome(page);
    await landing(page).getByRole('button', { name: 'All specialties' }).click();
    const picker = page.locator('#specialty-filter-all');
    // 'THRO' has to find 'Ear, nose and throat', so neither case nor the place in the name may
    // matter. The list below must hold that one item and no other.
    await picker.getByRole('searchbox').fill('THRO');
    await expect(picker.locator('ion-item')).toHaveText(['Ear, nose and throat']);
    await picker.getByRole('button', { name: 'Ear, nose and throat' }).click();
    await expect(search(page).getByRole('button', { name: 'Ear, nose and throat' }).first()).toBeVisible();
    await page.goBack();
    // One step back, the picker must still offer the item that was found.
    await picker.getByRole('button', { name: 'Ear, nose and throat' }).click({ trial: true });
  });

  test('every filter is sent, and is as it was after a look at a doctor', async ({ page, openHome, control }) => {
    await openHome(page);
    await landing(page).getByRole('button', { name: 'Browse all' }).click();
    // A function, because the filter is opened twice: to make the choices and, after the look at a
    // doctor, to compare them.
    const openFilter = () => search(page).locator('ion-header').getByRole('button', { name: 'Filter' }).click();
    const filter = page.locator('#find-doctor-filter');
    // Object.entries keeps this order, so the country is chosen before the city.
    const choices = {
      Country: 'United Kingdom',
      City: 'London',
      Language: 'English',
    };
    await openFilter();
    for (const [label, choice] of Object.entries(choices)) await filter.getByLabel(label).selectOption(choice);
    await filter.getByRole('button', { name: 'Specialty' }).click();
    await page.locator('#specialty-filter').getByRole('button', { name: 'General practice' }).click();
    await filter.getByRole('switch', { name: 'Video appointments' }).click();
    await filter.getByRole('switch', { name: 'Specialists with voucher' }).click();
    await filter.getByRole('button', { name: 'Apply' }).click();

    // The choices are sent as codes: United Kingdom as 'gb', London as 'london', English as 'en'
    // and General practice as 2.
    const wanted = { location: 'gb', city: 'london', language: 'en', specialty: 2, doctorVideoCalendar: true };
    await expect.poll(() => lastQuery(control)).toMatchObject(wanted);
    // The click on the voucher switch must leave this property out of the query, while the click
    // on the video switch puts its own in.
    expect(await lastQuery(control)).not.toHaveProperty('voucher');
    await cards(page).first().click();
    await expect(details(page).getByRole('heading', { level: 2 }).first()).toBeVisible();
    await page.goBack();
    await openFilter();
    // Compares the text of the chosen option, because the value of the field may be a code and not
    // the label.
    for (const [label, choice] of Object.entries(choices))
      await expect(filter.getByLabel(label).locator('option:checked')).toHaveText(choice);
    await expect(filter.getByRole('button', { name: /^Specialty.*General practice$/ })).toBeVisible();
    await expect(filter.getByRole('switch', { name: 'Video appointments' })).toBeChecked();
  });

  test('help, and the service’s own doctors for whoever can’t wait', async ({ page, openHome }) => {
    await openHome(page);
    await landing(page).getByRole('button', { name: 'Help' }).click();
    await expect(page.locator('#messages-help').getByRole('heading').first()).toBeVisible();
    await page.goBack();
    await landing(page).getByRole('button', { name: 'Browse all' }).click();
    await search(page).getByRole('button', { name: 'Send new case' }).click();
    await expect(page.getByRole('heading', { name: 'Send new case' }).first()).toBeVisible();
  });

  test('a directory that does not answer is asked again', async ({ page, openHome }) => {
    const directory = '**/verifiedDoctorsData?*';
    // Set before the page opens, so that the first request for the directory fails. The route is
    // removed before Retry is pressed, so the second request gets through.
    await page.route(directory, (route) => route.abort());
    await openHome(page);
    const retry = landing(page).getByRole('alert').getByRole('button', { name: 'Retry' });
    await expect(retry).toBeVisible();
    await page.unroute(directory);
    await retry.click();
    await expect(landing(page).getByRole('button', { name: 'Cardiology' })).toBeVisible();
    await expect(landing(page).getByRole('alert')).toHaveCount(0);
  });

  test('the booking partner learns who comes, and nobody else does', async ({ page, openHome, control }) => {
    const requests: Request[] = [];
    const logs: string[] = [];
    // Both listeners are added before the page opens, so that what is sent and logged at the start
    // counts too.
    page.on('request', (request) => requests.push(request));
    page.on('console', (message) => logs.push(message.text()));
    await openHome(page);
    await expect(landing(page).getByRole('button', { name: 'Cardiology' })).toBeVisible();
    // Has letters outside ASCII on both sides of the sign, so the check below also shows that the
    // address is encoded as UTF-8 before it becomes base64.
    const mail = 'юлия@пример.bg';
    // Written only after the page is open, because localStorage belongs to the origin of the page.
    await page.evaluate((address) => localStorage.setItem('registration-email', address), mail);
    await landing(page).getByRole('button', { name: 'Book an appointment' }).click();
    const partner = page.frameLocator('#tabstrip-calendars iframe');
    await expect(partner.getByRole('heading', { name: 'Book an appointment' })).toBeVisible();

    const isRedirect = (request: Request) => request.url().includes('/ordavio-redirect');
    // Takes what follows 'param=' up to the next '&'. The request must exist by now, because the
    // partner's heading is already visible.
    const param = /param=([^&]+)/.exec(requests.find(isRedirect)!.url())![1]!;
    const text = Buffer.from(param, 'base64').toString();
    expect(text).toMatch(/^privateKey=[^&]+&mail=юлия@пример\.bg&embed=1&page=&country=bg$/);
    // The pattern above requires at least one character here, so the default value isn't reached.
    const [, key = ''] = /^privateKey=([^&]+)/.exec(text)!;
    const others = requests.filter((request) => !isRedirect(request));
    // Puts the address, the referer and the body of a request into one text, so that one search
    // covers all three. A missing part adds no words, because join leaves out null and undefined.
    const said = others.map((request) => [request.url(), request.headers().referer, request.postData()].join());
    const reported = (await control.received()).filter(({ url }) => !url.startsWith('/ordavio-redirect'));
    const everything = [...said, ...logs, ...reported.map(({ url, body }) => JSON.stringify([url, body]))];
    // Looks for both the encoded parameter and the plain address. The filter keeps the texts that
    // hold one of them, so a failure shows where it went.
    expect(everything.filter((words) => [param, mail].some((secret) => words.includes(secret)))).toEqual([]);
    expect(logs.filter((words) => words.includes(key))).toEqual([]);
    // Runs in the partner's frame, so document is the partner's and not the application's.
    expect(await partner.locator('html').evaluate(() => document.referrer)).toBe('');
  });
});
