import type { Locator, Page } from '@playwright/test';
import { expect, test } from './support/fixtures';

const LIST = { hash: '#tabstrip-messages' };

const rows = (page: Page) => page.locator('#tabstrip-messages ion-item');
const view = (page: Page) => page.locator('#doctor-thread');
const messages = (page: Page, text: string | RegExp): Locator =>
  view(page).locator('.bubble').filter({ hasText: text });
const box = (page: Page) => view(page).getByRole('textbox', { name: 'Type a message...' });

async function openFirst(page: Page) {
  await rows(page).first().click();
  await expect(box(page)).toBeVisible();
}

test('the patient writes, and the answer comes by itself, once and in order, also in a second window', async ({
  page,
  control,
  openHome,
}) => {
  await control.change({ answerTime: 600 });
  await openHome(page, LIST);
  await openFirst(page);
  const second = await page.context().newPage();
  await openHome(second, LIST);
  await openFirst(second);
  await box(page).fill('How long do I take the tablets?');
  await view(page).getByRole('button', { name: 'Send' }).click();
  for (const window of [page, second]) {
    await expect(messages(window, 'How long do I take the tablets?')).toHaveCount(1);
    const last = view(window).locator('.message').last();
    await expect(last.locator('.is-theirs .bubble')).toBeVisible();
    await expect(messages(window, 'How long do I take the tablets?')).toHaveCount(1);
  }
  await expect(box(page)).toHaveValue('');
  await expect(view(page).getByText('Seen')).toBeVisible();
});

test('a message that the service stored is there once, though its answer was lost', async ({
  page,
  control,
  openHome,
}) => {
  await openHome(page, LIST);
  await openFirst(page);
  await control.disturb('newMessage', { after: true, drop: true });
  await box(page).fill('Is it dangerous?');
  await view(page).getByRole('button', { name: 'Send' }).click();
  await page.getByRole('button', { name: 'OK' }).click();
  await expect(messages(page, 'Is it dangerous?')).toHaveCount(1);
  await expect(box(page)).toHaveValue('');
});

test('a text that could not be sent stays, also over a reload, and goes out once at the next press', async ({
  page,
  control,
  openHome,
}) => {
  await openHome(page, LIST);
  await openFirst(page);
  await control.disturb('newMessage', { drop: true });
  await box(page).fill('My fever is back');
  const send = view(page).getByRole('button', { name: 'Send' });
  await send.dblclick();
  await page.getByRole('button', { name: 'OK' }).click();
  await expect(box(page)).toHaveValue('My fever is back');
  await page.reload();
  await page.getByRole('button', { name: 'Messages' }).click();
  await rows(page).first().click();
  await expect(box(page)).toHaveValue('My fever is back');
  await send.dblclick();
  await expect(messages(page, 'My fever is back')).toHaveCount(1);
  await expect(box(page)).toHaveValue('');
  const sent = await control.received('newMessage');
  expect(sent).toHaveLength(2);
});
