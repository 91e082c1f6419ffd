import type { Page } from '@playwright/test';
import { expect, test } from './support/fixtures';
import { insideThePhone, raiseOnPhone } from './support/phone';
import { signIn } from './support/sign-in-page';

const thread = (page: Page) => page.locator('#doctor-thread');

const inThread = (name: string | RegExp) => (page: Page) => thread(page).getByRole('heading', { name });
const doctor = (name: string | RegExp) => (page: Page) =>
  page.getByRole('heading', { name }).locator('visible=true').first();

const links: [title: string, path: string, target: (page: Page) => ReturnType<Page['locator']>][] = [
  ['a doctor whom the patient knows', '/viewdoctor/x/WEBER', inThread(/Anna Weber/)],
  ['a doctor whom the patient does not know', '/viewdoctor/x/PAPAS', doctor(/Irene Papas/)],
  ['a code that connects', '/app-request/code-connect/WEBER', inThread(/Anna Weber/)],
  ['a case of a campaign', '/app-request/new-case/campaign/skin-check', (page) => page.locator('#select-patient')],
];

for (const [title, path, target] of links)
  test(`${title}: on the web, and on a phone`, async ({ page, control, openHome, isMobile }) => {
    if (isMobile) {
      await insideThePhone(page);
      await openHome(page);
      await raiseOnPhone(page, 'openAppLink', { path, params: {} });
    } else await page.goto(control.openAddress(path));
    // It waits until the whole application has started.
    await expect(page).toHaveURL(/#(?!tabstrip-search)/, { timeout: 40_000 });
    await expect(target(page)).toBeVisible();
  });

test('somebody who has to sign in first comes where the link leads', async ({ page, patient, isMobile }) => {
  test.skip(isMobile, 'the size of the page makes no difference');
  await page.goto('/viewdoctor/x/WEBER');
  await signIn(page, patient);
  await expect(inThread(/Anna Weber/)(page)).toBeVisible();
});

test('a case of a campaign is written, and stands there as a conversation', async ({ page, control, isMobile }) => {
  test.skip(isMobile, 'the size of the page makes no difference');
  await page.goto(control.openAddress('/app-request/new-case/campaign/skin-check'));
  await page.locator('#select-patient').getByRole('button', { name: /Sofie/ }).click();
  await page.locator('#new-message').getByRole('textbox').fill('Is this mole dangerous?');
  await page.locator('#new-message').getByRole('button', { name: 'Send' }).click();
  await expect(thread(page).getByRole('article').getByText('Is this mole dangerous?')).toBeVisible();
  await thread(page).getByRole('link', { name: 'Messages' }).click();
  await expect(page.locator('#tabstrip-messages')).toBeVisible();
});

test('a doctor’s code that nobody has is told', async ({ page, control, isMobile }) => {
  test.skip(isMobile, 'the size of the page makes no difference');
  await page.goto(control.openAddress('/app-request/code-connect/NOBODY'));
  await expect(page.getByText('There was a problem while connecting.')).toBeVisible();
});
