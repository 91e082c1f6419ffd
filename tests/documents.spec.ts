/*
 * Tests uploads at the level of the page's own services: `choose` calls `imageService` directly
 * instead of going through a menu. The promise of that call is kept in the page as `outcome`,
 * while the test works in the preview, and the function `outcome` collects the result at the end.
 * A test must therefore finish or cancel the preview before it asks for the outcome. The last test
 * leaves this path: there a second browser page sends a picture to the phone by means of a code.
 */
import type { Page } from '@playwright/test';
import sharp from 'sharp';
import type { DesktopUpload } from '../src/documents/desktop-upload/desktop-upload';
import type { ImageService } from '../src/documents/images/image-service';
import { expect, test } from './support/fixtures';
import { untilHome } from './support/sign-in-page';

/**
 * Tells TypeScript which globals the tests use in the page. `outcome` is not the application's:
 * `choose` writes it there, and each new upload replaces it.
 */
interface UploadPage {
  vemo: { client: { desktopUpload: DesktopUpload; imageService: ImageService } };
  outcome?: Promise<string>;
}

/** Starts an upload as a screen does, and chooses these files. */
async function choose(page: Page, files: { name: string; mimeType: string; buffer: Buffer }[]) {
  await page.waitForFunction(() => (globalThis as unknown as UploadPage).vemo.client.imageService);
  const chooser = page.waitForEvent('filechooser');
  // The function returns nothing, so `evaluate` ends at once. If it returned the promise, it would
  // wait for the end of an upload whose files are chosen only afterwards. A failure is turned into
  // text right here, so it can't surface as an unhandled rejection before anyone asks for it.
  await page.evaluate(() => {
    const here = globalThis as unknown as UploadPage;
    here.outcome = here.vemo.client.imageService.uploadAndSaveImages().then(
      (records) => records.map(({ images }) => images[0]!.name).join(),
      (reason) => `failed: ${reason}`,
    );
  });
  await (await chooser).setFiles(files);
}

/**
 * `evaluate` waits for the promise that it returns, so this ends only when the upload has
 * succeeded or failed.
 */
const outcome = (page: Page) => page.evaluate(() => (globalThis as unknown as UploadPage).outcome);

/**
 * The pixels keep the given width and height. `orientation` is only the EXIF mark that tells a
 * viewer how to turn them, with 1 for upright.
 */
async function photograph(width: number, height: number, orientation = 1) {
  const picture = sharp({ create: { width, height, channels: 3, background: '#7a9' } });
  const buffer = await picture.jpeg().withMetadata({ orientation }).toBuffer();
  return { name: 'rash.jpg', mimeType: 'image/jpeg', buffer };
}

test('an upload that breaks off leaves nothing, and the next one is there once', async ({
  page,
  control,
  openHome,
}) => {
  await openHome(page);
  await untilHome(page);
  const before = await control.records('image');
  const files = [
    await photograph(800, 600),
    { name: 'letter.pdf', mimeType: 'application/pdf', buffer: Buffer.from('%PDF-1.4') },
  ];
  const preview = page.locator('#select-image-preview');

  await choose(page, files);
  await expect(preview.getByRole('heading', { name: 'Upload' })).toBeVisible();
  await expect(preview.getByRole('listitem')).toHaveText(/letter.pdf/);
  await control.disturb('saveImage', { drop: true });
  await preview.getByRole('button', { name: 'Use' }).click();
  await expect(page.getByText('You are currently offline.')).toBeVisible();
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  await expect(preview).toBeHidden();
  expect(await outcome(page)).toBe('failed: 0 - image upload error');
  // Compares whole records and not just their number, so a change to an older document would be
  // noticed too.
  expect(await control.records('image')).toEqual(before);

  // The service stores the files, but a gateway before it replies with a time-out.
  await choose(page, files);
  // The delay keeps "Saving..." on the screen long enough to be seen by the check below.
  await control.disturb('saveImage', { after: true, delay: 1000, status: 504 });
  await preview.getByRole('button', { name: 'Use' }).click();
  await expect(page.getByText('Saving...')).toBeVisible();
  await expect(preview).toBeHidden();
  expect(await outcome(page)).toBe('rash.jpg,letter.pdf');
  const listed = await page.evaluate(async () => {
    const { imageService } = (globalThis as unknown as UploadPage).vemo.client;
    const images = await imageService.getImages();
    return {
      count: images.length,
      small: await imageService.getImageThumbnailDataUri(images.find(imageService.isImageImg)!),
    };
  });
  // Two more, not four: the reply with status 504 must not lead to a second copy of files that the
  // service already has.
  expect(listed.count).toBe(before.length + 2);
  // `/9j/` is how the first three bytes of a JPEG file look in base64. The small picture is thus a
  // real JPEG, although its address names only a general type.
  expect(listed.small).toMatch(/^data:application\/octet-stream;base64,\/9j\//);

  // The upload must also succeed if the page can't read which documents exist already.
  await page.route('**/image/where/**', (route) => route.fulfill({ status: 404 }));
  await choose(page, [await photograph(80, 60)]);
  await preview.getByRole('button', { name: 'Use' }).click();
  await expect(preview).toBeHidden();
  // Two files from the upload before, and one from this one.
  expect(await control.records('image')).toHaveLength(before.length + 3);
});

test('a picture is seen whole and upright before it is uploaded', async ({ page, openHome }) => {
  await openHome(page);
  await untilHome(page);
  const preview = page.locator('#select-image-preview');
  // A large picture, the same one turned on its side, a very tall one that stands on its head, and
  // one that is smaller than the usual preview.
  for (const [width, height, orientation] of [
    [3000, 2000, 1],
    [3000, 2000, 6],
    [600, 4000, 3],
    [120, 80, 8],
  ] as const) {
    await choose(page, [await photograph(width, height, orientation)]);
    const picture = preview.getByRole('img', { name: 'rash.jpg' });
    await expect(picture).toHaveJSProperty('complete', true);
    // The EXIF values 5 to 8 swap the sides. A picture of 3000 × 2000 with the value 6 is seen
    // 2000 wide and 3000 high.
    const [upright, across] = orientation > 4 ? [height, width] : [width, height];
    const room = (await preview.locator('#image-preview-container').boundingBox())!;
    // The stricter side decides, and the 1 keeps small pictures from being enlarged. In a room of
    // 400 × 600, a picture of 2000 × 3000 gets the scale 0.2 and fills it exactly, while one of 80
    // × 120 keeps its size.
    const scale = Math.min(1, room.width / upright, room.height / across);
    const shown = (await picture.boundingBox())!;
    expect([Math.round(shown.width), Math.round(shown.height)]).toEqual([
      Math.round(upright * scale),
      Math.round(across * scale),
    ]);
    await preview.getByText('Cancel').click();
    await expect(preview).toBeHidden();
  }
});

test('pictures come from a computer with the code that the phone shows', async ({
  page,
  browser,
  isMobile,
  openHome,
}) => {
  test.skip(!isMobile, 'A computer needs no code.');
  await openHome(page);
  await untilHome(page);
  await page.waitForFunction(() => (globalThis as unknown as UploadPage).vemo.client.imageService);
  await page.evaluate(() => (globalThis as unknown as UploadPage).vemo.client.desktopUpload.navigateToDesktopUpload());
  const code = page.locator('#desktop-upload output');
  await expect(code).toHaveText(/^\d{6}$/);

  // A page made by the browser itself gets a context of its own. It shares no cookies or storage
  // with the phone, so the code is all that connects the two. It also has to be closed by the
  // test.
  const computer = await browser.newPage({ isMobile: false });
  await computer.goto('/upload');
  const send = async (entered: string) => {
    await computer.getByLabel('Enter the code').fill(entered);
    await computer.getByLabel('Select files').setInputFiles('service/demo/files/knee-x-ray.jpg');
    await computer.getByRole('button', { name: 'Upload' }).click();
  };
  await send('000000');
  await expect(computer.getByRole('alert')).toContainText('no longer valid');
  // Waiting starts before the right code is sent. The phone must ask for its list again without a
  // touch, and that request could otherwise be missed.
  const refreshed = page.waitForRequest('**/api/v1/image/where/**');
  await send((await code.textContent())!);
  await expect(computer.getByText('You can find your images')).toBeVisible();
  await refreshed;
  // The list may change a moment after the request goes out, so it is read until the new picture
  // stands first.
  await expect
    .poll(() =>
      page.evaluate(async () => {
        const [newest] = await (globalThis as unknown as UploadPage).vemo.client.imageService.getImages();
        return newest!.images[0]!.name;
      }),
    )
    .toBe('knee-x-ray.jpg');
  await computer.close();
});
