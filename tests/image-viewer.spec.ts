/*
 * Tests the image viewer in a real browser, from the stored record to the points on the screen.
 * Most tests sign in, let `openViewer` leave a record and the private key in `localStorage`, and
 * go on once `seen` finds viewports that are no longer busy. Only then do they compare canvas
 * contents, measure a drag or sample colours, since an earlier look could meet an unfinished
 * picture. Others make the service fail, play the part of the phone application, or use a second
 * window to check that neither picture nor key outlives the session.
 */
import type { Locator, Page } from '@playwright/test';
import { zipSync } from 'fflate';
import sharp from 'sharp';
import { Control } from './support/control';
import { expect, test } from './support/fixtures';
import { deepColours, medicalPictures } from './support/medical-pictures';
import { SIGN_IN_LINK, untilHome } from './support/sign-in-page';

/** Opens the viewer as the screen of a document does, in a page that knows only what was stored for it. */
async function openViewer(page: Page, control: Control, file: string): Promise<void> {
  const records = (await control.records('image')) as unknown as { images: { name: string }[] }[];
  // A record is chosen by the start of one of its images' names, so "CT head/" means the record
  // whose images lie in that folder.
  const record = records.find(({ images }) => images.some(({ name }) => name.startsWith(file)))!;
  // The application creates `vemo` while it starts, and asking for the key before that would
  // throw.
  await page.waitForFunction(
    () => (window as unknown as { vemo?: { getUserPrivateKey?: unknown } }).vemo?.getUserPrivateKey,
  );
  // Both entries must be written before `/image` is opened, because that leaves the page which can
  // hand out the key.
  await page.evaluate((data) => {
    const { vemo } = window as unknown as { vemo: { getUserPrivateKey(): string } };
    localStorage.setItem('currentImageData', JSON.stringify(data));
    localStorage.setItem('currentUserPrivateKey', vemo.getUserPrivateKey());
  }, record);
  await page.goto('/image');
}

/**
 * Used with a count: one finished viewport for a single picture, two when series stand side by
 * side.
 */
const seen = (page: Page) => page.locator('.viewport[aria-busy="false"]');
const tool = (page: Page, name: string) => page.getByRole('toolbar').getByRole('button', { name, exact: true });

/** Resolves with the drawn picture as a text, so that two pictures can be compared. */
const drawn = (viewport: Locator) =>
  viewport.locator('canvas').evaluate((canvas: HTMLCanvasElement) => canvas.toDataURL());

/**
 * Takes its points as fractions of the viewport, so [0.5, 0.5] is the middle in any size of
 * window. The four steps send moves in between, for tools that follow the pointer.
 */
async function drag(page: Page, viewport: Locator, from: [number, number], to: [number, number]): Promise<void> {
  const { x, y, width, height } = (await viewport.boundingBox())!;
  await page.mouse.move(x + from[0] * width, y + from[1] * height);
  await page.mouse.down();
  await page.mouse.move(x + to[0] * width, y + to[1] * height, { steps: 4 });
  await page.mouse.up();
}

test('a series is scrolled, enlarged, measured and made brighter', async ({ page, control, openHome, isMobile }) => {
  await openHome(page);
  await openViewer(page, control, 'CT head/');
  const viewport = page.locator('.viewport');
  await expect(seen(page)).toHaveCount(1);
  const slices = viewport.getByRole('slider');
  /** Makes a change, and waits until the picture is a different one. */
  const expectChange = async (change: () => Promise<unknown>) => {
    const before = await drawn(viewport);
    await change();
    await expect.poll(() => drawn(viewport)).not.toBe(before);
  };

  // The slider counts from 0, so 9 is the tenth of 16 slices.
  await expectChange(() => slices.fill('9'));
  await expect(viewport.getByText('10 / 16')).toBeVisible();
  await tool(page, 'Brightness').click();
  await expectChange(() => drag(page, viewport, [0.5, 0.5], [0.6, 0.3]));

  // By default, the toolbar has no tools that measure.
  await expect(page.getByRole('toolbar').getByRole('button')).toHaveCount(8);
  // Shows the tools that measure, as an edition's styles can.
  await page.addStyleTag({ content: '#viewer-toolbar [data-action] { display: flex }' });
  await tool(page, 'Length').click();
  // A level line over a fifth of the width, which is the 0.2 in the formula below.
  await drag(page, viewport, [0.4, 0.5], [0.6, 0.5]);
  const length = viewport.locator('svg text');
  // The formula assumes that 160 points of 1.5 mm, 240 mm together, fill the shorter side. In a
  // viewport of 600 by 400, the line is 120 pixels long and must read 120 * 240 / 400 = 72 mm. The
  // precision of -0.5 allows a difference of about 1.6 mm.
  const { width, height } = (await viewport.boundingBox())!;
  // Polled, because the length is updated while the line is being drawn. Pixels of the scan are 1.5 mm apart.
  await expect
    .poll(async () => Number.parseFloat((await length.textContent())!))
    .toBeCloseTo((0.2 * width * 160 * 1.5) / Math.min(width, height), -0.5);
  await expect(length).toHaveText(/^[\d.]+ mm$/);

  if (isMobile) {
    // Two fingers must zoom whatever tool is selected, and draw nothing.
    const { x, y } = (await viewport.boundingBox())!;
    // Playwright's own touch screen can only tap, so the gesture is sent through the browser's
    // protocol.
    const browser = await page.context().newCDPSession(page);
    // Places the fingers at equal distances from the middle: 60 means 30 pixels to the left and 30
    // to the right. A distance of 0 gives the empty list that the end of a touch needs.
    const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', distance: number) =>
      browser.send('Input.dispatchTouchEvent', {
        type,
        touchPoints: [-1, 1].flatMap((side, id) =>
          distance ? [{ x: x + width / 2 + (side * distance) / 2, y: y + height / 2, id }] : [],
        ),
      });
    await expectChange(async () => {
      await touch('touchStart', 60);
      for (const distance of [90, 120]) await touch('touchMove', distance);
      await touch('touchEnd', 0);
    });
  } else {
    // The wheel acts where the mouse is, and that is still over the viewport, at the end of the
    // measured line.
    await expectChange(async () => {
      await page.keyboard.down('Control');
      await page.mouse.wheel(0, -300);
      await page.keyboard.up('Control');
    });
    // Without Control the wheel moves through the slices instead, here from the tenth to the
    // twelfth.
    await page.mouse.wheel(0, 200);
    await expect(viewport.getByText('12 / 16')).toBeVisible();
  }
});

test('two series stand side by side, and the key leaves the place that all pages read', async ({
  page,
  control,
  openHome,
  isMobile,
}) => {
  test.skip(isMobile, 'The size makes no difference.');
  await openHome(page);
  await openViewer(page, control, 'CT head/');
  await expect(seen(page)).toHaveCount(1);
  // Neither of the entries from `openViewer` may remain once the picture is shown, because every
  // page of the site can read `localStorage`.
  expect(await page.evaluate(() => Object.keys(localStorage).filter((key) => key.startsWith('current')))).toEqual([]);
  // From here on the viewer has to manage without those entries, as it must whenever a reader
  // loads the page anew.
  await page.reload();

  await tool(page, 'Layout').click();
  await page.getByRole('button', { name: 'Side by side' }).click();
  await expect(seen(page)).toHaveCount(2);
  const [left, right] = [page.locator('.viewport').first(), page.locator('.viewport').last()];
  // The focus decides which viewport gets the chosen series: the right one changes and the left
  // one keeps its own.
  await right.focus();
  await page.getByRole('button', { name: 'Select' }).click();
  await page.getByRole('button', { name: 'CT head, bones' }).click();
  await expect(right).toHaveAccessibleName(/bones/);
  await expect(left).not.toHaveAccessibleName(/bones/);
  // Both have to be finished again before their pictures are compared.
  await expect(seen(page)).toHaveCount(2);
  expect(await drawn(left)).not.toBe(await drawn(right));
});

test('a photo needs no imaging library, and a failing connection is explained', async ({ page, control, openHome }) => {
  await openHome(page);
  // After two failed answers the service replies normally, so "Try again" can succeed.
  await control.disturb('imageFile/', { status: 503, times: 2 });
  const scripts: string[] = [];
  // Keeps the addresses of all requests, not just of scripts; the last check picks out those with
  // "medical" in them. It must listen before the viewer opens.
  page.on('request', (request) => scripts.push(request.url()));
  await openViewer(page, control, 'discharge-letter-1');
  await expect(page.getByText("Image can't be loaded at this time")).toBeVisible();
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(page.locator('.viewport img')).toBeVisible();
  await page.getByRole('button', { name: 'Next' }).click();
  await expect(page.getByText('(2 / 3)')).toBeVisible();
  await expect(tool(page, 'Scroll')).toBeDisabled();
  expect(scripts.filter((url) => url.includes('medical'))).toEqual([]);
});

test('what the imaging library can not draw is drawn by the service, and the rest can be saved', async ({
  page,
  control,
  openHome,
  isMobile,
}) => {
  test.skip(isMobile, 'The size makes no difference.');
  await openHome(page);
  const ultrasound = medicalPictures['colours as brightness and two differences']();
  // "Next" goes through these in turn, so their order matters to the steps below. The two pictures
  // in `sound` form one series. The one in `odd` is left to the service, and the last two can't be
  // shown at all.
  const files = {
    'sound/IM1.DCM': ultrasound,
    'sound/IM2.DCM': ultrasound,
    'odd/IM1.DCM': medicalPictures['an odd number of points, each as brightness and two differences'](),
    'deep/IM1.DCM': deepColours(),
    'from-a-phone.jpg': Buffer.from('\0\0\0\x18ftypheic'),
  };
  await control.upload('disc.zip', zipSync(files));
  await openViewer(page, control, 'sound/');
  await expect(seen(page)).toHaveCount(1);
  const viewport = page.locator('.viewport');
  // Works on a screenshot, so it judges what the reader sees, whoever has drawn it. It samples the
  // middle row at 30 and 70 percent of the width and only asks whether red, green and blue exceed
  // 200, which leaves room for small differences in colour.
  const colours = async () => {
    const picture = sharp(await viewport.screenshot()).removeAlpha();
    const { data, info } = await picture.raw().toBuffer({ resolveWithObject: true });
    const middle = Math.floor(info.height / 2) * info.width;
    return [0.3, 0.7].map((part) => {
      // Without alpha, a point takes three bytes. In a picture of 400 by 300, the middle row
      // starts at point 60,000, so the sample at 30 percent is point 60,120 and starts at byte
      // 180,360.
      const place = (middle + Math.floor(info.width * part)) * 3;
      return [...data.subarray(place, place + 3)].map((value) => value > 200);
    });
  };
  const redAndBlue = [
    [true, false, false],
    [false, false, true],
  ];
  await expect.poll(colours).toEqual(redAndBlue);
  // The second picture has the same content, so the same colours must appear after scrolling.
  await viewport.getByRole('slider').fill('1');
  await expect(viewport.getByText('2 / 2')).toBeVisible();
  await expect.poll(colours).toEqual(redAndBlue);

  // The imaging library can't draw the next picture, so the service draws it.
  await page.getByRole('button', { name: 'Next' }).click();
  await expect(seen(page)).toHaveCount(1);
  await expect.poll(colours).toEqual(redAndBlue);

  // This `IM1.DCM` is the one from `deep`. The download is offered under the bare file name,
  // without its folder.
  for (const name of ['IM1.DCM', 'from-a-phone.jpg']) {
    await page.getByRole('button', { name: 'Next' }).click();
    await expect(viewport.getByRole('alert')).toContainText("This document can't be shown.");
    const download = page.waitForEvent('download');
    await viewport.getByRole('button', { name: 'Download' }).click();
    expect((await download).suggestedFilename()).toBe(name);
  }
});

test('inside the phone application the page waits for the document', async ({ page, control, openHome }) => {
  await openHome(page);
  const [record] = (await control.records('image')).filter(({ description }) => description === 'Head scan');
  await page.waitForFunction(
    () => (window as unknown as { vemo?: { getUserPrivateKey?: unknown } }).vemo?.getUserPrivateKey,
  );
  // Read while the application is still open, because the phone's copy of the viewer gets the key
  // only through `prepareData`.
  const key = await page.evaluate(() =>
    (window as unknown as { vemo: { getUserPrivateKey(): string } }).vemo.getUserPrivateKey(),
  );
  // The phone's application contains the same page, marked as its own copy.
  await page.route('**/image', async (route) => {
    // Fetches the real page and changes nothing but its mark, so the rest of the test runs on what
    // the service delivers.
    const reply = await route.fetch();
    await route.fulfill({
      response: reply,
      body: (await reply.text()).replace('data-place="site"', 'data-place="phone"'),
    });
  });
  await page.goto('/image');
  // The function's presence shows that the page's script has run. Until it is called there must be
  // no viewport.
  await page.waitForFunction(() => 'prepareData' in window);
  await expect(page.locator('.viewport')).toHaveCount(0);
  await page.evaluate(
    ([data, privateKey]) => {
      const { prepareData } = window as unknown as { prepareData(...values: string[]): void };
      prepareData(data!, location.host, localStorage.getItem('sessionCookie') ?? '', privateKey!);
    },
    [JSON.stringify(record), key],
  );
  await expect(seen(page)).toHaveCount(1);
  await expect(page.getByRole('heading', { name: 'Image Viewer' })).toBeVisible();
  // The key has to travel in a header of the image request, together with a version that isn't
  // empty.
  const [request] = await control.received('imageFile/');
  expect(request!.headers).toMatchObject({ 'x-vemora-user-key': key, 'x-vemora-version': expect.stringMatching(/./) });
  expect(await page.evaluate(() => JSON.stringify(localStorage))).not.toContain(key);
});

test('who signs out in another window leaves no picture behind', async ({
  page,
  context,
  control,
  openHome,
  isMobile,
}) => {
  test.skip(isMobile, 'The size makes no difference.');
  await openHome(page);
  await openViewer(page, control, 'CT head/');
  await expect(seen(page)).toHaveCount(1);
  // Pages of one context share cookies and `localStorage`, as windows of one browser do.
  const other = await context.newPage();
  await other.goto(SIGN_IN_LINK);
  // Nothing is done to the viewer itself: it must notice the change and leave of its own accord.
  await page.waitForURL('**/m-login/**');
  // `sessionStorage` belongs to one window, so the other can't have removed the key from it. The
  // viewer's own page has to do that.
  expect(await page.evaluate(() => sessionStorage.getItem('currentUserPrivateKey'))).toBeNull();
});

test('a step back to a picture leads home whoever has signed in since, and leaves them no key', async ({
  page,
  context,
  control,
  openHome,
  baseURL,
  isMobile,
}) => {
  test.skip(isMobile, 'The size makes no difference.');
  await openHome(page);
  await openViewer(page, control, 'CT head/');
  await expect(seen(page)).toHaveCount(1);
  // Leaves the viewer without closing the window, so the later step back returns to it with its
  // `sessionStorage` intact.
  await page.goto('about:blank');
  // Provides another patient, with an id and a sign-in address of their own, on the same site.
  const next = await Control.start(new URL(baseURL!).origin);
  const other = await context.newPage();
  await openHome(other);
  await page.goBack();
  await expect(seen(page), 'for its owner it is still there').toHaveCount(1);
  await page.goto('about:blank');
  // The next patient signs in while the first window shows a blank page, so the viewer can't see
  // it happen and must check the user when it comes back.
  await other.goto(next.openAddress('/m/?desktop=1'));
  await untilHome(other, next.patient.id);
  await page.goBack();
  await untilHome(page, next.patient.id);
  // Searches everything stored for this window, not just one entry, for the first patient's key.
  expect(await page.evaluate(() => JSON.stringify(sessionStorage))).not.toContain(
    control.patient.securityKey.privateKey,
  );
});
