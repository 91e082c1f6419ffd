/*
 * Signs PDF files in the page and checks that the saved copy looks as the screen did. Each paper
 * is uploaded, gets fields in its record, is opened for signing, and is photographed page by page
 * before it is saved. The signed file is then fetched and drawn in two ways, and the brightness of
 * each drawing is compared with the photographs. The fields have to be in the record before the
 * paper is opened, and the result of one paper has to be gone before the next one is saved.
 */
import sharp, { type Sharp } from 'sharp';
import type { ImageRecord } from '../src/documents';
import type { PdfElement } from '../src/documents/model/pdf-boxes';
import { doubtfulPapers } from './support/doubtful-papers';
import { expect, test } from './support/fixtures';
import { type Home, openPdf } from './support/open-pdf';
import { readElsewhere } from './support/read-elsewhere';
import { readPdf } from './support/read-pdf';

test.skip(({ isMobile }) => isMobile, 'the size changes nothing');

/**
 * The left edge, the width and the size of the letters are fixed here. Whoever needs another value
 * spreads the box and overrides it, as the first of the hanging boxes does with `left`.
 */
const box = (top: number, height: number, text: string): PdfElement => ({
  ...{ type: 'text', left: 20, width: 200, fontSize: 16 },
  ...{ top, height, text },
});
/** Text fields on the first page, below its content. The last one is empty, and the test fills it in. */
const boxes = [
  box(100, 50, 'Ramipril\t5 mg\t1-0-1\nMetformin\t850 mg\t1-0-1\nWarfarin\t2.5 mg\t0-0-1'),
  box(160, 18, `I pay 10 EUR${'\t'.repeat(12)}and 800 more`),
  box(190, 18, `I pay 10 EUR${'\n'.repeat(8)}and 900 more`),
  box(250, 20, ''),
];

/** Fields on the second page, which is 420 by 300. Another program has placed them over three of its edges. `line` is
 *  the signature in them. */
const line = [10, 190].map((x): [number, number] => [x, x / 2]);
/**
 * The first field reaches from 320 to 520, which is 100 beyond the right edge. The second begins
 * 60 before the left edge, and the third ends at 390, which is 90 below the page. The signature
 * runs from (10, 5) to (190, 95) in its field, so an edge cuts through it both times.
 */
const hangingBoxes: PdfElement[] = [
  { ...box(20, 40, 'Metformin 850 mg'), left: 320 },
  { type: 'signature', width: 200, height: 100, left: -60, top: 100, viewBox: '0 0 200 100', signature: [line] },
  { type: 'signature', width: 200, height: 100, left: 150, top: 290, viewBox: '0 0 200 100', signature: [line] },
];

/** Styles that hide the frames of the fields, which aren't part of the signed document. */
const plainBoxes = '.box { outline: none !important; background: none !important }';

/** Resolves with the brightness of each place, which doesn't depend on the details of the letters. */
const shadesOf = (picture: Sharp) =>
  picture.flatten({ background: 'white' }).greyscale().resize(84, 60, { fit: 'fill' }).raw().toBuffer();

test('a signed copy looks as the screen did, in another reader and on paper', async ({ page, control, openHome }) => {
  // Triples the time limit, because one test goes through all the papers.
  test.slow();
  await openHome(page);
  for (const [name, paper] of Object.entries(doubtfulPapers)) {
    await control.upload(name, paper);
    const records = (await control.records('image')) as unknown as ImageRecord[];
    // The records can also hold the papers of earlier rounds, so the name decides and not the
    // position.
    const { _id } = records.find(({ images }) => images[0]!.name === name)!;
    // `elementsFill` has one list for each page. The second list stays empty except for the paper
    // whose fields hang over the sides.
    await control.changeRecord('image', _id, {
      docPdfData: { elementsFill: [boxes, name === 'boxes-over-its-sides.pdf' ? hangingBoxes : []] },
    });
    const frame = await openPdf(page, control, name, 'sign');
    await frame.getByRole('textbox').nth(boxes.length).fill('Ann');
    await expect(frame.getByText('A text is too long for its field on page 1.')).toBeVisible();
    // Wide gaps split a line, because its pieces are looked up one by one in the copy: "Ramipril
    // 5 mg" gives "Ramipril" and "5 mg".
    const texts = (await frame.locator('[data-page="0"] .line').allTextContents()).flatMap((line) =>
      line.split(/ {2,}/),
    );
    const seen: Buffer[] = [];
    for (const sheet of await frame.locator('.page').all()) {
      // Brings the page into view and waits for its canvas, so that the picture isn't taken before
      // there is one.
      await sheet.scrollIntoViewIfNeeded();
      await sheet.locator('canvas').waitFor();
      seen.push(await sheet.screenshot({ style: plainBoxes }));
    }
    const unsigned = JSON.stringify({ file: `data:application/pdf;base64,${paper.toString('base64')}` });
    // For this paper, the reply to `mergePages` reports success but carries the uploaded file
    // unchanged. The checks below make no exception for it.
    if (name === 'given-back-unsigned.pdf')
      await control.disturb('mergePages', { after: true, status: 200, body: unsigned });
    await page.getByRole('button', { name: 'Save and Send' }).click();
    const result = await page.waitForFunction(() => (window as unknown as Home).result);
    const [signed] = (await result.jsonValue()) as [ImageRecord];
    // Otherwise the wait in the next round would end at once with the result of this paper.
    await page.evaluate(() => delete (window as unknown as Home).result);
    const file = await page.request.get(`api/v1/imageFile/${signed._id}/${signed.images[0]!._id}/x`, {
      headers: { 'X-Vemora-User-Key': control.patient.securityKey.privateKey },
    });

    const copy = await file.body();
    const elsewhere = await readElsewhere(copy);
    const here = await readPdf(new Uint8Array(copy));
    // As an array, the text is one key. As a plain string, the dot in "2.5 mg" would be read as a
    // path into the object.
    for (const text of texts.filter(Boolean)) expect(here[0]!.texts, name).toHaveProperty([text]);
    for (const [index, picture] of seen.entries()) {
      const shown = await shadesOf(sharp(picture));
      const looks = { elsewhere: elsewhere[index]!, 'on paper': await here[index]!.print() };
      for (const [place, { data, height, width }] of Object.entries(looks)) {
        // Raw pixels don't tell their size, so it has to be given along with the four channels.
        const shades = await shadesOf(sharp(data, { raw: { width, height, channels: 4 } }));
        // The largest difference counts, on a scale from 0 to 255. An average would hide a small
        // field that is missing on an otherwise equal page.
        const difference = Math.max(...shown.map((shade, at) => Math.abs(shade - shades[at]!)));
        // A soft check lets the test go on, so one run can name several pages that differ.
        expect.soft(difference, `${name}, page ${index + 1}, ${place}`).toBeLessThan(60);
      }
    }
  }
});
