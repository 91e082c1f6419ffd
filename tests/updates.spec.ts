/*
 * Checks that a page which was open during an update still leads the user on. One page signs in
 * against a server of its own and opens a section, the server then switches to its update, and the
 * next press has to end in a full load that shows the section asked for.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './support/fixtures';
import { startPlainServer } from './support/plain-server';
import { signIn } from './support/sign-in-page';

test.skip(({ isMobile }) => isMobile, 'The size of the page makes no difference.');

/** Lets ten minutes pass, so that the page is no longer new. */
const later = (page: Page) => page.clock.fastForward('10:00');

test('an update takes the files of open pages away: the next step leads on in the new version', async ({
  page,
  baseURL,
  control,
}) => {
  const site = await startPlainServer(new URL(baseURL!));
  // The page's clock is replaced before the first navigation, so `later` can move it from the
  // start.
  await page.clock.install();
  await page.goto(`${site.url}m-login/?desktop=1`);
  const create = page.getByRole('button', { name: 'Create an account' });
  await expect(create).toBeVisible();
  await later(page);

  await signIn(page, control.patient);
  await page.waitForURL(`${site.url}m/**`);
  await page.getByRole('button', { name: 'Messages' }).click();
  await expect(page.locator('#tabstrip-messages').getByText('Dr. Paul Martin').first()).toBeVisible();
  await page.waitForLoadState('networkidle');
  site.update();
  await later(page);
  // The wait begins before the click, because a load that comes quickly would otherwise be missed.
  const reload = page.waitForEvent('load');
  await page.getByRole('button', { name: 'Conditions' }).click();
  await reload;
  await expect(page.getByRole('heading', { name: 'High blood pressure' })).toBeVisible();
  site.stop();
});
