/*
 * Checks the list of found doctors: filters and scroll position outlast a look at the details,
 * content below the list keeps its place, and empty, very long, failed and paged answers leave a
 * way on. The helpers return locators, which are resolved at each use and so follow the list when
 * it is redrawn. What was searched for is read from the latest body that control has received for
 * /searchDoctors, with a poll where the request may still be on its way.
 */
import type { Locator, Page } from '@playwright/test';
import { expect, test } from './support/fixtures';

const screen = (page: Page) => page.locator('#find-doctor');
const cards = (page: Page) => screen(page).locator('li button');
const nameBox = (page: Page) => page.locator('#searchDoctorByName_find-doctor');
const scroller = (page: Page): Locator => screen(page).locator('ion-content .inner-scroll');

/**
 * Returns only when a first card is visible, so callers can filter the list at once.
 */
async function openSearch(page: Page) {
  await page.getByRole('button', { name: 'Browse all' }).click();
  await expect(cards(page).first()).toBeVisible();
}

test('a doctor is found by place and by name, and the search is as it was after a look at the details', async ({
  page,
  openHome,
  control,
}) => {
  await openHome(page);
  await openSearch(page);
  await screen(page).getByRole('combobox', { name: 'City' }).selectOption('Varna');
  // Gives undefined while no search has arrived, and the poll then tries again.
  const search = async () => (await control.received('/searchDoctors')).at(-1)?.body;
  await expect.poll(search).toMatchObject({ city: 'varna' });
  // The new list must be complete before the test scrolls, because a later redraw could change its
  // height and its last card.
  await expect(screen(page).locator('[aria-busy="true"]')).toHaveCount(0);
  await cards(page).last().scrollIntoViewIfNeeded();
  const top = await scroller(page).evaluate(({ scrollTop }) => scrollTop);
  // At zero, the comparison after the return would also pass for a list that had jumped to its
  // top.
  expect(top).toBeGreaterThan(0);
  await cards(page).last().click();
  const details = page.locator('#found-verified-doctor');
  await expect(details.getByRole('heading', { level: 2 }).first()).toBeVisible();
  await details.getByRole('link', { name: 'Back' }).click();
  // A trial click waits until the card is visible, still and uncovered, but doesn't press it. The
  // position is read only after that, when the list is back in front.
  await cards(page).last().click({ trial: true });
  expect(await scroller(page).evaluate(({ scrollTop }) => scrollTop)).toBe(top);
  await expect(screen(page).getByRole('combobox', { name: 'City' })).toHaveValue('varna');

  await nameBox(page).fill('web');
  await expect(cards(page)).toHaveText([/Dr\. Anna Weber/]);
  await expect(screen(page).getByRole('tab')).toHaveCount(0);
  // The name joins the city chosen earlier and doesn't replace it.
  expect(await search()).toMatchObject({ name: 'web', city: 'varna', location: 'bg', sort: 'newest' });
});

test('what stands below a few doctors keeps its place while they are drawn', async ({ page, openHome }) => {
  await openHome(page);
  const tile = page.getByRole('button', { name: 'Dermatology' });
  await tile.waitFor();
  // Keeps a handle on the array in the page, because it goes on growing after this call returns. A
  // plain evaluate would bring back a copy of its first state.
  const places = await page.evaluateHandle(() => {
    const found: number[] = [];
    // Looks once per frame, so that even a brief shift leaves a second value in the array.
    const look = () => {
      // Gives the .case element only when a .block exists too, so frames before the first block
      // add no reading.
      const below = document.querySelector('#find-doctor .block') && document.querySelector('#find-doctor .case');
      if (below) found.push(Math.round(below.getBoundingClientRect().top));
      requestAnimationFrame(look);
    };
    look();
    return found;
  });
  await tile.click();
  await expect(cards(page).first()).toBeVisible();
  // Waits for more than twenty readings, because a single one would give a set of size one
  // whatever happened later.
  await expect.poll(() => places.evaluate(({ length }) => length)).toBeGreaterThan(20);
  // A set drops duplicates: 412, 412, 412 would give size 1, but 412, 430, 412 would give 2.
  expect(new Set(await places.jsonValue()).size).toBe(1);
});

test.describe('whatever the answer is', () => {
  test.skip(({ isMobile }) => isMobile, 'the size of the page makes no difference');
  // The first list is already drawn when a test begins, so the routes and disturbances set there
  // meet only later searches.
  test.beforeEach(async ({ page, openHome }) => {
    await openHome(page);
    await openSearch(page);
  });

  test('nobody found: the way on is a search without filters', async ({ page }) => {
    // This doctor accepts no vouchers, so a patient with a voucher finds her only without filters.
    await nameBox(page).fill('elena');
    await screen(page).getByRole('button', { name: 'Search without filters' }).click();
    await expect(cards(page)).toHaveText([/Elena Dimitrova/]);
  });

  test('a thousand are counted, and only those near the screen are drawn', async ({ page }) => {
    await page.route('**/searchDoctors', (route) => {
      // Index 0 becomes 'Doctor 1' and index 999 'Doctor 1000', the two names that the checks
      // below look for.
      const items = Array.from({ length: 1000 }, (_, index) => {
        return { doctorData: { doctorId: `${index}`, name: `Doctor ${index + 1}` } };
      });
      return route.fulfill({ json: { items, hasMore: false } });
    });
    await nameBox(page).fill('doctor');
    await expect(screen(page).getByRole('status').filter({ hasText: 'Specialists: 1,000' })).toHaveCount(1);
    await expect(cards(page).first()).toContainText('Doctor 1');
    // Counts the buttons in the document, whether in sight or not, so at least 901 of the thousand
    // have none.
    expect(await cards(page).count()).toBeLessThan(100);
    // Repeated, because rows that are drawn on the way change the height of the list.
    await expect(async () => {
      await scroller(page).evaluate((element) => element.scrollTo(0, element.scrollHeight));
      // The short timeout ends a failed try after half a second, so that toPass soon scrolls again
      // to the new end of the list.
      await expect(cards(page).last()).toContainText('Doctor 1000', { timeout: 500 });
    }).toPass();
  });

  test('a lost line is named beside the list, and the same search is tried again', async ({ page, control }) => {
    await control.disturb('/searchDoctors', { drop: true });
    await screen(page).getByRole('button', { name: 'Video appointments', exact: true }).click();
    await screen(page).getByRole('alert').getByRole('button', { name: 'Retry' }).click();
    await expect(screen(page).getByRole('alert')).toHaveCount(0);
    // The picture shows that the repeated search still asked for the filter chosen before the line
    // was lost.
    await expect(cards(page).first().getByRole('img', { name: 'Video appointments' })).toBeVisible();
  });

  test('the keyboard goes on where the next page begins', async ({ page }) => {
    // Listens before the choice is made, because the answer could otherwise come before anyone
    // waits for it.
    const found = page.waitForResponse('**/searchDoctors');
    await screen(page).getByRole('combobox', { name: 'Specialists with voucher' }).selectOption('Without voucher');
    // Waits for the new list, because the previous one had a next page as well.
    await (await found).finished();
    const more = screen(page).getByRole('button', { name: 'more' });
    await more.press('Enter');
    const status = screen(page).getByRole('status').filter({ hasText: 'Specialists: 40' });
    await expect(status).toHaveCount(1);
    // The focus must be on a block that holds cards, so that the next Tab goes on from there and
    // not from the top of the page.
    await expect(screen(page).locator('.block:focus li button').first()).toBeVisible();
    await page.keyboard.press('Tab');
    // Matches only an element that is both a card and focused, so Tab must have moved from the
    // block to a card.
    await expect(cards(page).and(page.locator(':focus'))).toBeVisible();
  });
});

test('where doctors are licensed by state, the patient says theirs first', async ({
  page,
  openHome,
  control,
  isMobile,
}) => {
  test.skip(isMobile, 'the size of the page makes no difference');
  const patientProps = { usStatesField: { enabled: true, parentTagName: 'UsStateSystemTag' } };
  // Changed before the page opens, so that the application starts with these flags. The tag name
  // comes back in the search: Texas is sent as UsStateSystemTag: ['TX'].
  await control.change({ customData: { featureFlags: { confirmLocationOnSearch: true, patientProps } } });
  await page.route('**/verifiedDoctorsData*', async (route) => {
    // Takes the server's own answer and replaces only the country, so the rest of the directory
    // stays as it is.
    const directory = await (await route.fetch()).json();
    await route.fulfill({ json: { ...directory, countryCode: 'us' } });
  });
  await openHome(page);
  const search = page.locator('#tabstrip-search');
  await search.getByRole('combobox', { name: 'Location' }).selectOption('Texas');
  await search.getByRole('button', { name: 'Confirm my location' }).click();
  const last = async () => (await control.received('/searchDoctors')).at(-1)?.body;
  await expect.poll(last).toMatchObject({ providerFilter: { tags: { UsStateSystemTag: ['TX'] } } });
  await search.locator('li button').first().click();
  await expect(page.locator('#found-verified-doctor').getByRole('heading', { level: 2 }).first()).toBeVisible();
});
