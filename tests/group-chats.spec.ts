import type { Page } from '@playwright/test';
import { expect, test } from './support/fixtures';

const thread = (page: Page) => page.locator('#doctor-thread');
const info = (page: Page) => page.locator('#chat-info');
const invitation = (code: string, url: string) => [{ name: 'appRequest-join-group', value: code, url }];

async function act(page: Page, action: string, answer: string) {
  await info(page).getByRole('button', { name: 'More actions' }).click();
  await page.getByRole('button', { name: action }).click();
  await page.getByRole('button', { name: answer, exact: true }).click();
}

test('an invitation leads into a group, whose members stay unknown; the patient mutes and leaves it', async ({
  page,
  context,
  baseURL,
  openHome,
}) => {
  await context.addCookies(invitation('diabetes', baseURL!));
  await openHome(page);
  await thread(page).getByRole('textbox').fill('Hello everybody');
  await expect(thread(page).getByRole('heading', { name: 'Living with diabetes' })).toBeVisible();
  await thread(page).getByRole('button', { name: 'Send', exact: true }).click();
  await expect(thread(page).locator('.is-mine').filter({ hasText: 'Hello everybody' })).toContainText('Charlie (You)');

  await thread(page).locator('.group-head').click();
  await expect(info(page).getByText('Anonymous patient')).toHaveCount(7);
  await act(page, 'Mute the conversation', 'Mute');
  await expect(info(page).getByText('Muted')).toBeVisible();
  await act(page, 'Leave and delete', 'OK');
  await expect(page.locator('#tabstrip-messages')).toBeVisible();
  await expect(page.locator('#tabstrip-messages').getByText('Our care team')).toBeVisible();
  await expect(page.locator('#tabstrip-messages').getByText('Living with diabetes')).toHaveCount(0);
});

test('an invitation that is no longer valid says so', async ({ page, context, baseURL, openHome }) => {
  await context.addCookies(invitation('old', baseURL!));
  await openHome(page);
  await page.getByRole('alertdialog').waitFor();
  await expect(page.getByText('There is no group with this code.')).toBeVisible();
});
