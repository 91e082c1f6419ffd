import type { ImageRecord } from '../../src/documents';
import { expect, test } from '../support/engines/fixtures';
import type { Home } from '../support/open-pdf';
import { readPdf } from '../support/read-pdf';

// Its pages get invented pixels in place of what they have drawn.
test.use({ firefoxSettings: { 'privacy.resistFingerprinting': true } });
test.skip(({ engine }) => engine !== 'firefox', 'the others give away what a page has drawn');

test('a browser that hides what it draws signs a document all the same, or says that it can’t', async ({
  baseURL,
  control,
  tab,
}) => {
  const records = (await control.records('image')) as unknown as ImageRecord[];
  const record = records.find(({ images }) => images[0]!.name === 'consent.pdf')!;
  const button = (name: string) => tab.getByRole('button', { name, exact: true });
  await tab.goto(control.openAddress('/m/?desktop=1'));
  await expect.poll(() => tab.evaluate(() => Boolean((window as unknown as Home).vemo?.client?.pdfService))).toBe(true);
  await tab.evaluate((document) => {
    const home = window as unknown as Home;
    home.vemo.client.pdfService.openSignDocument(document, (result) => {
      home.result = JSON.parse(JSON.stringify(result));
    });
  }, record);
  const frame = tab.frameLocator('#pdf-iframe iframe');
  const name = frame.getByRole('textbox', { name: 'Full name', exact: true });
  // No font that travels along has these letters: they could only be drawn.
  await name.fill('李娜');
  await frame.getByRole('textbox', { name: 'Date of birth', exact: true }).fill('12.03.1966');
  await frame.getByRole('textbox', { name: 'Known allergies', exact: true }).fill('Пеницилин');
  await frame.getByRole('textbox', { name: 'Place and date', exact: true }).fill('Łódź');
  await frame.getByRole('button', { name: 'Signature of the patient' }).click();
  await frame.locator('.surface').click();
  await frame.getByRole('button', { name: 'Done' }).click();
  await button('Save and Send').click();
  await tab.getByText('This document can only be saved as a picture').waitFor();
  await button('OK').click();
  expect(await name.inputValue()).toBe('李娜');

  await name.fill('Li Na');
  await button('Save and Send').click();
  const result = () => tab.evaluate(() => (window as unknown as Home).result as ImageRecord[] | undefined);
  await expect.poll(result).toBeTruthy();
  const [signed] = (await result())!;
  const file = await fetch(new URL(`api/v1/imageFile/${signed!._id}/${signed!.images[0]!._id}/consent.pdf`, baseURL), {
    headers: {
      'X-Vemora-Session': control.patient.session,
      'X-Vemora-User-Key': control.patient.securityKey.privateKey,
    },
  });
  const [first, second] = await readPdf(new Uint8Array(await file.arrayBuffer()));
  expect(first!.texts).toMatchObject({ 'Li Na': {}, Пеницилин: {}, 'Full name': {} });
  const written = await first!.inkIn({ left: 0, top: 100, right: 595, bottom: 172 });
  expect([written.left > 203, written.right < 260, written.top > 143, written.bottom < 166]).toEqual(
    Array(4).fill(true),
  );
  // A dot in the middle of its box.
  const signature = await second!.inkIn({ left: 0, top: 200, right: 595, bottom: 400 });
  expect([Math.round(signature.left / 10), Math.round(signature.top / 10)]).toEqual([21, 28]);
});
