/*
 * Drives the PDF viewer through filling in, signing, editing and leaving, and compares the stored
 * copy with what was entered. `openPdf` uploads or opens a document in one of its modes and gives
 * the frame in which the tests work. When the viewer is finished, it leaves its outcome on the
 * window, where `result` waits for it. The tests hold back, drop or fail requests at chosen
 * moments to show that nothing is lost or stored twice.
 */
import { PDFDocument } from '@cantoo/pdf-lib';
import type { Locator, Page } from '@playwright/test';
import type { ImageRecord } from '../src/documents';
import { expect, test } from './support/fixtures';
import { type Home, openPdf } from './support/open-pdf';
import { readPdf } from './support/read-pdf';

/**
 * Resolves when the value is set, with a handle to it. The callers need `jsonValue` to copy the
 * record out of the page.
 */
const result = (page: Page) => page.waitForFunction(() => (window as unknown as Home).result);

/** Draws a line on a surface, with a finger or the mouse. The points are fractions of the surface's width and
 *  height. */
async function draw(page: Page, surface: Locator, points: [x: number, y: number][], isByFinger: boolean) {
  // Measured at the time of drawing, because the surface must be visible and its place depends on
  // scrolling.
  const box = (await surface.boundingBox())!;
  // For a surface that begins at x = 100 and is 300 wide, the fraction 0.5 gives 100 + 0.5 × 300 =
  // 250. Fractions above 1 are allowed and lie outside.
  const places = points.map(([x, y]) => ({ x: box.x + x * box.width, y: box.y + y * box.height }));
  const [first, ...others] = places as [{ x: number; y: number }];
  if (isByFinger) {
    // Playwright's own touchscreen can just tap, so the moving finger is sent through the DevTools
    // protocol, which needs a Chromium browser.
    const browser = await page.context().newCDPSession(page);
    const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', touchPoints: object[]) =>
      browser.send('Input.dispatchTouchEvent', { type, touchPoints: touchPoints as never });
    await touch('touchStart', [first]);
    // Another finger is lifted meanwhile, which must not end the line.
    await surface.locator('svg').dispatchEvent('pointerup', { isPrimary: false });
    for (const place of others) await touch('touchMove', [place]);
    // The protocol expects an empty list at the end, since no finger is left on the screen.
    await touch('touchEnd', []);
  } else {
    await page.mouse.move(first.x, first.y);
    await page.mouse.down();
    for (const { x, y } of others) await page.mouse.move(x, y);
    await page.mouse.up();
  }
}

test('a form is filled in, signed and sent with everything in its place', async ({
  page,
  control,
  openHome,
  isMobile,
}) => {
  // Triples the time limit, as the test saves repeatedly and waits through delays.
  test.slow();
  await openHome(page);
  const frame = await openPdf(page, control, 'consent.pdf', 'sign');
  const field = (name: string) => frame.getByRole('textbox', { name, exact: true });
  const save = page.getByRole('button', { name: 'Save and Send' });

  // A step back would discard the drawing, so the page must ask first.
  await frame.getByRole('button', { name: 'Signature of the patient' }).click();
  // One point makes a dot without any movement, which is already a drawing that could be lost.
  await draw(page, frame.locator('.surface'), [[0.5, 0.5]], isMobile);
  await page.goBack();
  await page.getByRole('button', { name: 'Stay' }).click();
  await frame.getByRole('button', { name: 'Cancel' }).click();

  // Typed with real keys instead of `fill`, so that the step with Tab from one field to the next
  // is tested too.
  await field('Full name').focus();
  await page.keyboard.type('Мария Йенсен');
  await page.keyboard.press('Tab');
  await page.keyboard.type('12.03.1966');
  await expect(field('Date of birth')).toHaveValue('12.03.1966');
  // Scrolls the empty first page out of view. Otherwise the later check couldn't show that the
  // message leads back to it.
  await frame.getByRole('button', { name: 'Signature of the patient' }).scrollIntoViewIfNeeded();
  await expect(field('Full name')).not.toBeInViewport();
  await save.click();
  await expect(page.getByText('Not all fields are filled on the pages: 1, 2')).toBeVisible();
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  await expect(field('Full name')).toBeInViewport();

  await field('Known allergies').fill('Пеницилин');
  await field('Place and date').fill('Пловдив');
  await frame.getByRole('button', { name: 'Signature of the patient' }).click();
  // While a signature is being drawn, the document can't be sent, so the button must be gone until
  // "Done".
  await expect(save).toBeHidden();
  const line: [number, number][] = [
    [0.2, 0.5],
    [0.5, 0.25],
    [0.8, 0.75],
    // This point is outside the field, so the line must end at the field's edge.
    [0.8, 1.5],
  ];
  await draw(page, frame.locator('.surface'), line, isMobile);
  await frame.getByRole('button', { name: 'Done' }).click();

  // A text that is longer than the page must be refused, because nobody would see its end.
  await field('Place and date').fill(`Пловдив${'\n'.repeat(300)}and 10 000 EUR`);
  await save.click();
  await expect(page.getByText('A text is too long for its field on page 2.')).toBeVisible();
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  await field('Place and date').fill('Пловдив');

  // Awaited from before the click, because the download may begin at once.
  const arriving = page.waitForEvent('download');
  const download = frame.getByRole('button', { name: 'Download file' });
  // The button carries out an action and is no switch, so it must not be announced as pressed or
  // unpressed.
  await expect(download).not.toHaveAttribute('aria-pressed');
  await download.click();
  expect((await arriving).suggestedFilename()).toBe('consent.pdf');

  // The service fails once, and nothing may be lost.
  await control.disturb('mergePages', { status: 500 });
  await save.click();
  // Closes the message about the failure. The entries must still be there, as the next attempt
  // doesn't fill them in again.
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  // Now only the reply is lost, and the connection stays down for a while. The copy may be stored only once.
  const count = (await control.records('image')).length;
  // With `after`, the service stores the copy first. The application then sees a failure although
  // the copy exists.
  await control.disturb('saveImage', { after: true, delay: 4000, drop: true });
  await save.click();
  // Makes sure that the request has arrived before the next disturbance is set up.
  await expect.poll(() => control.received('saveImage')).toHaveLength(1);
  await control.disturb('/image', { drop: true, times: 3 });
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  // This attempt comes after a copy was already stored, so it has to find that one instead of
  // adding another.
  await save.click();
  const [signed] = (await (await result(page)).jsonValue()) as [ImageRecord];
  await expect(page.locator('#view-pdf')).toBeHidden();
  // One more than before, although saving was tried twice since the count was taken.
  expect((await control.records('image')).length).toBe(count + 1);

  const copy = await page.request.get(`api/v1/imageFile/${signed._id}/${signed.images[0]!._id}/consent.pdf`, {
    headers: { 'X-Vemora-User-Key': control.patient.securityKey.privateKey },
  });
  // The stored file itself is read, not the viewer's display, with one entry for each page.
  const [first, second] = await readPdf(new Uint8Array(await copy.body()));
  // The texts must be where the form's fields are.
  expect(first!.texts['Мария Йенсен']!.left).toBeCloseTo(205, 0);
  // Allows a difference of less than 3 points in height, whereas the left edge above must agree
  // within half a point.
  expect(Math.abs(first!.texts['Мария Йенсен']!.top - 160)).toBeLessThan(3);
  // The form's printed label must still be text, so the page hasn't been turned into a picture.
  expect(first!.texts['Full name']).toBeDefined();
  // Measures the visible marks as well, because text can be present in a file without being seen.
  // They must keep within the limits below, inside the area that is searched.
  const name = await first!.inkIn({ left: 190, top: 135, right: 560, bottom: 172 });
  expect(name.left).toBeGreaterThan(203);
  expect(name.top).toBeGreaterThan(143);
  expect(name.bottom).toBeLessThan(166);
  // The field for the signature is 300 by 120 points, at 60, 222.
  const signature = await second!.inkIn({ left: 40, top: 200, right: 560, bottom: 400 });
  // The limits follow from the drawn line. Left is 60 + 0.2 × 300 = 120 and right 60 + 0.8 × 300 =
  // 300. Top is 222 + 0.25 × 120 = 252. The last point, at 1.5, is cut off at the field's edge, so
  // bottom is 222 + 120 = 342.
  for (const [side, expected] of Object.entries({ left: 120, right: 300, top: 252, bottom: 342 }))
    expect(Math.abs(signature[side as keyof typeof signature] - expected), side).toBeLessThan(4);
});

test('a form is filled in, signed and sent by keyboard alone', async ({ page, control, openHome, isMobile }) => {
  test.skip(isMobile, 'phones have no Tab key');
  await openHome(page);
  const frame = await openPdf(page, control, 'consent.pdf', 'sign');
  const { keyboard } = page;
  // Presses a key until the target has the focus, and needs no press if it has it already. It
  // gives up after 15 presses, so a target that can't be reached fails with its name instead of
  // running until the time limit. Focus is checked before each press, so the target may be at most
  // 14 presses away.
  const goTo = async (target: Locator, key = 'Tab') => {
    for (let presses = 0; presses < 15; presses++) {
      if (await target.evaluate((element) => element.matches(':focus'))) return;
      await keyboard.press(key);
    }
    throw new Error(`${target} can't be reached.`);
  };
  for (const name of ['Full name', 'Date of birth', 'Known allergies', 'Place and date']) {
    await goTo(frame.getByRole('textbox', { name, exact: true }));
    await keyboard.type('none');
  }
  const signature = frame.getByRole('button', { name: 'Signature of the patient' });
  await goTo(signature);
  await keyboard.press('Enter');
  const field = frame.getByRole('application', { name: 'Please sign on the yellow box' });
  await expect(field).toBeFocused();
  await expect(field).toHaveAccessibleDescription('You can also draw with the arrow keys.');

  // Without a drawing, the signature must be refused.
  const done = frame.getByRole('button', { name: 'Done' });
  // "Done" stands before the drawing field in the order of focus, so the way there is backwards.
  await goTo(done, 'Shift+Tab');
  await keyboard.press('Enter');
  await expect(page.getByText('Please sign on the yellow box')).toBeVisible();
  await keyboard.press('Enter');
  await expect(page.getByText('Please sign on the yellow box')).toBeHidden();
  await goTo(field);
  // Two steps to the right and one up leave a line, which makes the same "Done" succeed that was
  // refused before.
  for (const key of ['ArrowRight', 'ArrowRight', 'ArrowUp']) await keyboard.press(key);
  await goTo(done, 'Shift+Tab');
  await keyboard.press('Enter');
  // The focus must return to the button that opened the drawing, or a keyboard user would lose
  // their place.
  await expect(signature).toBeFocused();

  await goTo(page.getByRole('button', { name: 'Save and Send' }), 'Shift+Tab');
  await keyboard.press('Enter');
  const [signed] = (await (await result(page)).jsonValue()) as [ImageRecord];
  expect(signed.images[0]!.name).toBe('consent.pdf');
});

test('boxes are placed, moved and kept beside the document', async ({ page, control, openHome, isMobile }) => {
  await openHome(page);
  const frame = await openPdf(page, control, 'hospital-report.pdf', 'edit');
  await frame.getByRole('button', { name: 'Add text box' }).click();
  const box = frame.getByRole('group', { name: 'Text field' });
  // On a phone the new box must first be opened for typing, while elsewhere the text can be typed
  // straight away.
  if (isMobile) await frame.getByRole('button', { name: 'Edit' }).tap();
  // The blank must become part of the text, and not press the button that has added the box again.
  await page.keyboard.type('Въпрос две');
  await expect(frame.locator('.box')).toHaveCount(1);
  // Ends the typing, so that the arrow key moves the box and not the cursor in its text.
  await page.keyboard.press('Escape');
  const before = (await box.boundingBox())!;
  await page.keyboard.press('ArrowDown');
  await expect.poll(async () => (await box.boundingBox())!.y).toBeGreaterThan(before.y);
  await frame.getByRole('button', { name: 'Add signature box' }).click();
  await expect(frame.locator('.box')).toHaveCount(2);
  // Removes the box that was added last, which is still selected. The saved record below shows
  // that the text box is the one that stays.
  await page.keyboard.press('Delete');
  await expect(frame.locator('.box')).toHaveCount(1);

  // A step back would discard the box, so the page must ask first.
  await page.goBack();
  await page.getByRole('button', { name: 'Stay' }).click();
  await page.getByRole('button', { name: 'Save and Close' }).click();
  const record = (await (await result(page)).jsonValue()) as ImageRecord;
  // The first entry is that of the first page. The position isn't compared, because it depends on
  // where the box was placed and moved.
  expect(record.docPdfData!.elementsEdit![0]).toMatchObject([
    { type: 'text', width: 200, height: 18, text: 'Въпрос две' },
  ]);
  await expect(page.locator('#view-pdf')).toBeHidden();
});

for (const isLeaving of [true, false])
  test(`whoever presses "Back" while a signed copy is made is asked, and ${isLeaving ? 'leaves nothing behind' : 'loses nothing'}`, async ({
    page,
    control,
    openHome,
  }) => {
    await openHome(page);
    // An empty text field, laid into a stored document through its record, so the viewer has
    // something to fill in.
    const field = { type: 'text', width: 200, height: 20, left: 20, top: 20, fontSize: 18, text: '' };
    const before = await control.records('image');
    const { _id } = before.find(({ docPdfData }) => docPdfData)!;
    await control.changeRecord('image', _id, { docPdfData: { elementsFill: [[field]] } });
    const frame = await openPdf(page, control, 'consent.pdf', 'sign');
    await frame.getByRole('textbox').last().fill('Ann');
    let arrive = () => {};
    // Serves as a gate: requests to merge the pages wait for this promise until the test calls
    // `arrive`. The constructor runs its function at once, so `arrive` is already the real one
    // when the next line is reached.
    const line = new Promise<void>((resolve) => {
      arrive = resolve;
    });
    await page.route('**/mergePages', (route) => line.then(() => route.continue()));
    // The delay keeps "Saving..." on the screen long enough to be seen and to step back during it.
    await control.disturb('saveImage', { delay: 1000 });
    await page.getByRole('button', { name: 'Save and Send' }).click();
    const question = page.getByText('Leave this page?');
    await page.goBack();
    await expect(question).toBeVisible();
    // Listens before the gate is opened, because the response may follow immediately.
    const isMade = page.waitForResponse('**/mergePages');
    arrive();
    // Waits for the whole response, so the copy has been made by the time the question is
    // answered.
    await (await isMade).finished();
    await page.getByRole('button', { name: isLeaving ? 'Leave' : 'Stay', exact: true }).click();
    if (!isLeaving) {
      // Once the copy is being saved, it can't be taken back. So a step back asks nothing and follows after the save.
      await expect(page.getByText('Saving...')).toBeVisible();
      await page.goBack();
      await result(page);
      await expect(question).toBeHidden();
    }
    await expect(page.locator('#view-pdf')).toBeHidden();
    await expect(page).toHaveURL(/#tabstrip-/);
    // Leaving adds `Number(false)`, which is 0, and staying adds 1. The requests to save are
    // counted in the same way, so a patient who leaves must not even cause an attempt.
    expect(await control.records('image')).toHaveLength(before.length + Number(!isLeaving));
    expect(await control.received('saveImage')).toHaveLength(Number(!isLeaving));
  });

test('one damaged page doesn’t keep the others from being read', async ({ page, control, openHome }) => {
  const paper = await PDFDocument.create();
  // Takes the second of three pages, so that intact pages stand both before and after the damaged
  // one.
  const [, damaged] = [paper.addPage(), paper.addPage(), paper.addPage()];
  // Removes the page's object while the document's list of pages still refers to it.
  paper.context.delete(damaged.ref);
  await control.upload('damaged.pdf', await paper.save());
  await openHome(page);
  await openPdf(page, control, 'damaged.pdf', 'review');
});
