/*
 * Drives the documents list of the profile in a real browser: files are uploaded, opened,
 * downloaded, zoomed, renamed and deleted. The helpers at the top build locators that are looked
 * up afresh at each use, so the same helper serves before and after a change. A test first opens
 * the home page at the profile, then calls `openList`, and only then counts or touches tiles.
 * Records that must exist beforehand are put in place through `control` before the page opens.
 * Results are checked on the screen and, where it matters, also in the records of the service.
 */
import { readFileSync } from 'node:fs';
import type { Page } from '@playwright/test';
import { rewritePdf } from '../service/documents/rewrite-pdf';
import { expect, test } from './support/fixtures';
import { longReport } from './support/long-report';

/**
 * The path is resolved against this module, so the tests find the files from whatever directory
 * they are started in.
 */
const demo = (name: string) => readFileSync(new URL(`../service/demo/files/${name}`, import.meta.url));

const photo = { name: 'arm.jpg', mimeType: 'image/jpeg', buffer: demo('rash.jpg') };
/**
 * Three kinds of file go up in a single choice. The PDF is built once, while the module loads.
 * `choose` takes its parameter type from this list, so other files need the same three fields.
 */
const files = [
  photo,
  { name: 'results.pdf', mimeType: 'application/pdf', buffer: await longReport(1) },
  { name: 'notes.txt', mimeType: 'text/plain', buffer: Buffer.from('Take a walk.') },
];
/**
 * The order of the pieces matters: the first one describes the streams, and the two media segments
 * can't be decoded without it. Joined like this they form one file that the browser can play.
 */
const clip = {
  name: 'walk.mp4',
  mimeType: 'video/mp4',
  buffer: Buffer.concat(['start.mp4', 'part0.m4s', 'part1.m4s'].map((part) => demo(`clip/${part}`))),
};

const list = (page: Page) => page.locator('#tabstrip-profile-view-images');
const view = (page: Page) => page.locator('#view-image');
/**
 * Without a name, the pattern `/./` matches a button whose name has at least one character, so
 * `tiles(page)` stands for the whole list.
 */
const tiles = (page: Page, name = /./) => list(page).locator('.document-box').getByRole('button', { name });

/**
 * Waits for a document that is known to be there, because `count()` doesn't wait. A test that
 * counted earlier could take 0 as its starting number.
 */
async function openList(page: Page): Promise<void> {
  await page.locator('#profile-images').click();
  await expect(tiles(page, /Blood test/)).toBeVisible();
}

/**
 * The wait for the file chooser begins before the clicks that open it. If it began afterwards, the
 * event could be over already and the test would hang until its time-out.
 */
async function choose(page: Page, menu: string, chosen: (typeof files)[number][]): Promise<void> {
  const chooser = page.waitForEvent('filechooser');
  await list(page).getByRole('button', { name: 'Add', exact: true }).click();
  await page.getByRole('button', { name: menu }).click();
  await (await chooser).setFiles(chosen);
}
const use = (page: Page) => page.locator('#select-image-preview').getByRole('button', { name: 'Use' }).click();

/**
 * Expects an opened document. It returns only when the view is hidden, so the next click on a tile
 * can't hit a view that is still closing.
 */
async function remove(page: Page): Promise<void> {
  await view(page).getByRole('button', { name: 'Actions' }).click();
  await page.getByRole('button', { name: 'Delete', exact: true }).click();
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  await expect(view(page)).toBeHidden();
}

test('every kind of document is uploaded, opened and deleted', async ({ page, control, openHome, isMobile }) => {
  // Triples the time limit, since this one test uploads, opens and deletes four documents.
  test.slow();
  await openHome(page, { hash: '#tabstrip-profile' });
  await openList(page);
  const before = await tiles(page).count();
  await choose(page, 'Upload video', [clip]);
  // Android asks for permission before a video is uploaded.
  if (isMobile) await page.getByRole('button', { name: 'OK', exact: true }).click();
  await use(page);
  await expect(tiles(page, /walk.mp4/)).toBeVisible();
  await choose(page, 'Upload document', files);
  await use(page);
  // One video and three files make four new tiles.
  await expect(tiles(page)).toHaveCount(before + 4);

  await tiles(page, /Image/).click();
  // `naturalWidth` stays 0 for a picture that can't be decoded. The value 720 therefore shows that
  // the picture itself arrived, and not just an empty element.
  await expect(view(page).getByRole('img')).toHaveJSProperty('naturalWidth', 720);
  await remove(page);

  await tiles(page, /results.pdf/).click();
  if (!isMobile) await expect(view(page).frameLocator('iframe').locator('canvas').first()).toBeVisible();
  const download = page.waitForEvent('download');
  await view(page).getByRole('button', { name: 'Download' }).click();
  expect((await download).suggestedFilename()).toBe('results.pdf');
  await remove(page);

  await tiles(page, /notes.txt/).click();
  await remove(page);

  await tiles(page, /walk.mp4/).click();
  await view(page).getByRole('button', { name: 'Play video' }).click();
  const video = view(page).locator('video');
  // Playback starts some time after the click, so the position is read again and again until it
  // has moved from 0.
  await expect.poll(() => video.evaluate((player: HTMLVideoElement) => player.currentTime)).toBeGreaterThan(0);
  // The browser rejects this call if nothing fills the screen, so the line also proves that the
  // video was shown in full screen. Afterwards the focus must be back on the video, for those who
  // use a keyboard.
  await page.evaluate(() => document.exitFullscreen());
  await expect(video).toBeFocused();
  await remove(page);
  await expect(video).toHaveCount(0);

  await expect(tiles(page)).toHaveCount(before);
  // `before` was counted from tiles, and here it is compared with records. That holds as long as
  // each record has exactly one tile.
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
  // Nothing lifts this disturbance later, yet the second attempt below must succeed. It has to be
  // used up by the first attempt.
  await control.disturb('saveImage', { drop: true });
  await choose(page, 'Upload image', [photo]);
  await use(page);
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  await expect(page.locator('#select-image-preview')).toBeHidden();
  await expect(tiles(page)).toHaveCount(before);
  await choose(page, 'Upload image', [photo]);
  await use(page);
  // One more than before, not two: a remnant of the failed attempt would show up in this number.
  await expect(tiles(page)).toHaveCount(before + 1);
});

test('what can not be shown says so, and can be downloaded', async ({ page, control, openHome, isMobile }) => {
  const protectedPdf = await rewritePdf(await longReport(1), '--encrypt', 'secret', 'owner', '256', '--');
  await control.upload('secret.pdf', protectedPdf);
  // Just the first 12 bytes of a HEIC file, under a name that ends in `.jpg`. The name promises a
  // picture, but there is nothing that a browser could draw.
  await control.upload('from-a-phone.jpg', Buffer.from('\0\0\0\x18ftypheic'));
  await openHome(page, { hash: '#tabstrip-profile' });
  await openList(page);
  await tiles(page, /Image/).click();
  await expect(view(page).getByRole('alert')).toContainText("This document can't be shown.");
  const download = page.waitForEvent('download');
  await view(page).getByRole('button', { name: 'Download' }).click();
  expect((await download).suggestedFilename()).toBe('from-a-phone.jpg');
  // The browser remembers the address of a download, also for its next user. So it must not be the file's address at
  // the service.
  expect((await download).url()).toMatch(/^blob:/);

  // Phones open PDF files in a viewer of their own.
  if (isMobile) return;
  await view(page).getByRole('link', { name: 'Back' }).click();
  await tiles(page, /secret.pdf/).click();
  await expect(view(page).frameLocator('iframe').getByText('This document is protected with a password')).toBeVisible();
});

test('a document shows the boxes that were just added to it', async ({ page, control, openHome, isMobile }) => {
  test.skip(isMobile, 'Phones have a reader of their own.');
  const text = { type: 'text', width: 200, height: 20, left: 20, top: 20, fontSize: 18, text: 'Before' };
  const record = (await control.records('image')).find((one) => JSON.stringify(one).includes('blood-test.pdf'))!;
  // This box is stored before the page opens. So the last check can tell whether saving a new box
  // keeps the older one.
  await control.changeRecord('image', record._id, { docPdfData: { elementsEdit: [[text]] } });
  await openHome(page, { hash: '#tabstrip-profile' });
  await openList(page);
  await tiles(page, /Blood test/).click();
  // The same locator is checked before and after the editing. The open view must draw the new box
  // by itself, as the test doesn't open the document again.
  const shown = view(page).frameLocator('iframe').locator('.line');
  await expect(shown).toHaveText(['Before']);
  await view(page).getByRole('button', { name: 'Open document' }).click();
  await page.frameLocator('#pdf-iframe iframe').getByRole('button', { name: 'Add text box' }).click();
  // The keys go to whatever has the focus, so "Add text box" must leave the focus in the new box.
  await page.keyboard.type('Added');
  await page.getByRole('button', { name: 'Save and Close' }).click();
  await expect(shown).toHaveText(['Before', 'Added']);
});

test('small print can be read at the first touch', async ({ page, openHome, isMobile }) => {
  test.skip(!isMobile, 'for fingers');
  await openHome(page, { hash: '#tabstrip-profile' });
  await openList(page);
  await tiles(page, /Vaccination/).click();
  const card = view(page).getByRole('img');
  await expect(view(page).getByRole('button', { name: 'Zoom In' })).toBeEnabled();
  const width = async () => Math.round((await card.boundingBox())!.width);
  expect(await width()).toBe(390);
  // Waits until the view has slid in. Until then, fingers would touch what covers it.
  await card.click({ trial: true });
  // Playwright has no pinch of its own, so the gesture is sent through the DevTools protocol,
  // which only Chromium browsers speak.
  const fingers = await page.context().newCDPSession(page);
  await fingers.send('Input.synthesizePinchGesture', {
    x: 100,
    y: 420,
    scaleFactor: 3,
    gestureSourceType: 'touch',
  });
  // A pinch by the factor 3 could make 1170 of 390. The limit of 800 leaves room for a gesture
  // that is followed less exactly.
  await expect.poll(width).toBeGreaterThan(800);
  // The part of the picture between the fingers must stay there.
  const { x, width: wide } = (await card.boundingBox())!;
  // The fingers meet at 100, which is 0.256 of the width of 390. If the picture grows to 1170, its
  // left edge must move to -200, because (100 + 200) / 1170 is 0.256 again. One digit of precision
  // allows a difference of less than 0.05.
  expect((100 - x) / wide).toBeCloseTo(100 / 390, 1);
  // Only the picture may grow. If the browser had zoomed the page as well, this scale would be
  // above 1.
  expect(await page.evaluate(() => visualViewport!.scale)).toBe(1);
});

test('a picture is found and gets another name, by keyboard alone', async ({ page, control, openHome, isMobile }) => {
  test.skip(isMobile, 'phones have no keys');
  await openHome(page, { hash: '#tabstrip-profile' });
  await openList(page);
  const filter = list(page).getByRole('combobox', { name: 'Filter' });
  await filter.selectOption('From specialists');
  await expect(tiles(page, /Rash/)).toBeHidden();
  await expect(tiles(page, /Head scan/)).toBeVisible();
  await filter.selectOption('My uploads');
  await expect(tiles(page, /Head scan/)).toBeHidden();
  await tiles(page, /Rash/).press('Enter');
  await expect(view(page).getByRole('img')).toBeVisible();

  await view(page).getByRole('button', { name: 'Actions' }).focus();
  await page.keyboard.press('Enter');
  // The next Enter goes to the focused button, so the dialog must put the focus on "Edit" by
  // itself.
  await expect(page.getByRole('dialog').getByRole('button', { name: 'Edit', exact: true })).toBeFocused();
  await page.keyboard.press('Enter');
  const details = page.locator('#image-details');
  // Quotes, `&` and `<b>` would come out changed if the text were inserted as HTML or escaped
  // twice on its way to the service and back.
  await details.getByRole('textbox', { name: 'Description' }).fill('Rash, now with "quotes" & <b>');
  await details.getByRole('radio', { name: 'Other' }).press('Space');
  await details.getByRole('button', { name: 'Done' }).focus();
  await page.keyboard.press('Enter');
  await expect(view(page).getByText('Rash, now with "quotes" & <b>')).toBeVisible();
  // `String` also copes with records that lack a description: they become "undefined", which
  // doesn't start with "Rash".
  const stored = (await control.records('image')).find(({ description }) => String(description).startsWith('Rash'));
  expect(stored).toMatchObject({ type: '7', description: 'Rash, now with "quotes" & <b>' });
});
