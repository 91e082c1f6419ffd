import sharp, { type Sharp } from 'sharp';
import type { ImageRecord } from '../src/documents';
import type { PdfElement } from '../src/documents/model/pdf-boxes';
import { doubtfulPapers } from './support/doubtful-papers';
import { expect, test } from './support/fixtures';
import { type Home, openPdf } from './support/open-pdf';
import { readElsewhere } from './support/read-elsewhere';
import { readPdf } from './support/read-pdf';

test.skip(({ isMobile }) => isMobile, 'the size changes nothing');

/** On the first page, below all that stands there. */
const box: PdfElement = { type: 'text', left: 20, top: 250, width: 200, height: 20, fontSize: 16, text: '' };

/** How dark each place above the box is, whatever the letters look like in detail. */
const shadesOf = (picture: Sharp) =>
  picture
    .flatten({ background: 'white' })
    .greyscale()
    .resize(105, 75, { fit: 'fill' })
    .extract({ left: 0, top: 0, width: 105, height: 60 })
    .raw()
    .toBuffer();

test('a signed copy looks as the screen did, in another reader and on paper', async ({ page, control, openHome }) => {
  test.slow();
  await openHome(page);
  for (const [name, paper] of Object.entries(doubtfulPapers)) {
    await control.upload(name, paper);
    const records = (await control.records('image')) as unknown as ImageRecord[];
    const { _id } = records.find(({ images }) => images[0]!.name === name)!;
    await control.changeRecord('image', _id, { docPdfData: { elementsFill: [[box], []] } });
    const frame = await openPdf(page, control, name, 'sign');
    const pages = frame.locator('.picture canvas');
    await expect(pages).toHaveCount(2);
    const seen = await pages.evaluateAll((all) => all.map((one) => (one as HTMLCanvasElement).toDataURL()));
    await frame.getByRole('textbox', { name: 'Text field' }).fill('Ann');
    await page.getByRole('button', { name: 'Save and Send' }).click();
    const result = await page.waitForFunction(() => (window as unknown as Home).result);
    const [signed] = (await result.jsonValue()) as [ImageRecord];
    await page.evaluate(() => delete (window as unknown as Home).result);
    const file = await page.request.get(`api/v1/imageFile/${signed._id}/${signed.images[0]!._id}/x`, {
      headers: { 'X-Vemora-User-Key': control.patient.securityKey.privateKey },
    });

    const copy = await file.body();
    const elsewhere = await readElsewhere(copy);
    const here = await readPdf(new Uint8Array(copy));
    for (const [index, address] of seen.entries()) {
      const shown = await shadesOf(sharp(Buffer.from(address.split(',')[1]!, 'base64')));
      const looks = { elsewhere: elsewhere[index]!, 'on paper': await here[index]!.print() };
      for (const [place, { data, height, width }] of Object.entries(looks)) {
        const shades = await shadesOf(sharp(data, { raw: { width, height, channels: 4 } }));
        const difference = Math.max(...shown.map((shade, at) => Math.abs(shade - shades[at]!)));
        expect.soft(difference, `${name}, page ${index + 1}, ${place}`).toBeLessThan(60);
      }
    }
  }
});
