import { readFileSync } from 'node:fs';
import type { Page } from '@playwright/test';
import { expect, test } from './support/fixtures';

const demo = (name: string) => readFileSync(new URL(`../service/demo/files/${name}`, import.meta.url));

const kinds = [
  { menu: 'Upload image', file: { name: 'arm.jpg', mimeType: 'image/jpeg', buffer: demo('rash.jpg') } },
  {
    menu: 'Upload video',
    file: {
      name: 'walk.mp4',
      mimeType: 'video/mp4',
      buffer: Buffer.concat(['start.mp4', 'part0.m4s', 'part1.m4s'].map((part) => demo(`clip/${part}`))),
    },
  },
  {
    menu: 'Upload document',
    file: { name: 'results.pdf', mimeType: 'application/pdf', buffer: demo('blood-test.pdf') },
  },
  { menu: 'Upload document', file: { name: 'notes.txt', mimeType: 'text/plain', buffer: Buffer.from('Take a walk.') } },
];

const list = (page: Page) => page.locator('#tabstrip-profile-view-images');
const view = (page: Page) => page.locator('#view-image');

async function openList(page: Page): Promise<void> {
  await page.locator('#profile-images').click();
  await expect(list(page).getByRole('button', { name: /Blood test/ })).toBeVisible();
}

async function choose(page: Page, { menu, file }: (typeof kinds)[number], isMobile?: boolean): Promise<void> {
  const chooser = page.waitForEvent('filechooser');
  await list(page).getByRole('button', { name: 'Add', exact: true }).click();
  await page.getByRole('button', { name: menu }).click();
  await (await chooser).setFiles(file);
  // Android asks before a video leaves the device.
  if (isMobile && menu === 'Upload video') await page.getByRole('button', { name: 'OK' }).click();
  await page.locator('#select-image-preview').getByRole('button', { name: 'Use' }).click();
}

/** The newest is the first. */
const tiles = (page: Page) => list(page).locator('.document-box button');

test('every kind of document is uploaded, opened and deleted', async ({ page, control, openHome, isMobile }) => {
  await openHome(page, { hash: '#tabstrip-profile' });
  await openList(page);
  const before = await tiles(page).count();

  for (const [index, kind] of kinds.entries()) {
    await choose(page, kind, isMobile);
    await expect(tiles(page)).toHaveCount(before + index + 1);
  }
  const saved = (await control.records('image')).map(({ images }) => (images as { name: string }[])[0]!.name);
  expect(saved).toEqual(expect.arrayContaining(kinds.map(({ file }) => file.name)));

  for (const { file } of kinds.toReversed()) {
    await tiles(page).first().click();
    if (file.name.endsWith('.jpg')) await expect(view(page).locator('img')).toHaveJSProperty('naturalWidth', 720);
    else await expect(view(page).getByText(file.name)).toBeVisible();
    if (file.name.endsWith('.mp4')) await expect(view(page).getByRole('button', { name: 'Play video' })).toBeEnabled();
    if (file.name.endsWith('.pdf')) {
      const download = page.waitForEvent('download');
      await view(page).getByRole('button', { name: 'Download' }).click();
      expect((await download).suggestedFilename()).toBe(file.name);
    }
    await view(page).getByRole('button', { name: 'Actions' }).click();
    await page.getByRole('button', { name: 'Delete', exact: true }).click();
    await page.getByRole('button', { name: 'OK' }).click();
    await expect(view(page)).toBeHidden();
  }
  await expect(tiles(page)).toHaveCount(before);
  expect(await control.records('image')).toHaveLength(before);
});

test('an upload that breaks off leaves nothing in the list, and can be tried again at once', async ({
  page,
  control,
  openHome,
}) => {
  await openHome(page, { hash: '#tabstrip-profile' });
  await openList(page);
  const before = await tiles(page).count();
  await control.disturb('saveImage', { drop: true });
  await choose(page, kinds[0]!);
  await page.getByRole('button', { name: 'OK' }).click();
  await expect(page.locator('#select-image-preview')).toBeHidden();
  await expect(tiles(page)).toHaveCount(before);
  await choose(page, kinds[0]!);
  await expect(tiles(page)).toHaveCount(before + 1);
});

test('a picture gets another name and date, by keyboard alone', async ({ page, control, openHome, isMobile }) => {
  test.skip(isMobile, 'phones have no keys');
  await openHome(page, { hash: '#tabstrip-profile' });
  await openList(page);
  await list(page).getByRole('combobox', { name: 'Filter' }).selectOption('From specialists');
  await expect(list(page).getByRole('button', { name: /Rash/ })).toBeHidden();
  await expect(list(page).getByRole('button', { name: /Head scan/ })).toBeVisible();
  await list(page).getByRole('combobox', { name: 'Filter' }).selectOption('My uploads');
  await list(page).getByRole('button', { name: /Rash/ }).focus();
  await page.keyboard.press('Enter');
  await expect(view(page).locator('img')).toBeVisible();
  await view(page).getByRole('button', { name: 'Actions' }).focus();
  await page.keyboard.press('Enter');
  await page.keyboard.press('Enter');
  const details = page.locator('#image-details');
  await details.getByRole('textbox', { name: 'Description' }).fill('Rash, now with "quotes" & <b>');
  await details.getByRole('radio', { name: 'Other' }).focus();
  await page.keyboard.press('Space');
  await details.getByRole('button', { name: 'Done' }).focus();
  await page.keyboard.press('Enter');
  await expect(view(page).getByText('Rash, now with "quotes" & <b>')).toBeVisible();
  const stored = (await control.records('image')).find(({ description }) => String(description).startsWith('Rash'));
  expect(stored).toMatchObject({ type: '7', description: 'Rash, now with "quotes" & <b>' });
});
