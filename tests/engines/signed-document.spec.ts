/*
 * Fills in and signs a consent form in a Firefox that falsifies the pixels read back from a
 * drawing. Saving then has to end in a message to the patient, with the entries still in the form
 * and no pages sent to the service.
 */
import type { ImageRecord } from '../../src/documents';
import { expect, test } from '../support/engines/fixtures';
import type { Home } from '../support/open-pdf';

// With this setting, Firefox gives pages random pixels instead of those that they have drawn.
test.use({ firefoxSettings: { 'privacy.resistFingerprinting': true } });
test.skip(({ engine }) => engine !== 'firefox', 'the others give away what a page has drawn');

test('a browser that hides what it draws signs nothing false: it says so, and the entries stay', async ({
  control,
  tab,
}) => {
  const records = (await control.records('image')) as unknown as ImageRecord[];
  const record = records.find(({ images }) => images[0]!.name === 'consent.pdf')!;
  await tab.goto(control.openAddress('/m/?desktop=1'));
  // The service appears some time after the page has loaded; until then, the optional chaining
  // yields false instead of an error.
  await expect.poll(() => tab.evaluate(() => Boolean((window as unknown as Home).vemo?.client?.pdfService))).toBe(true);
  // The record is copied into the page as an argument, but a function can't be, so the callback is
  // written inside.
  await tab.evaluate((document) => {
    (window as unknown as Home).vemo.client.pdfService.openSignDocument(document, () => {});
  }, record);
  const frame = tab.frameLocator('#pdf-iframe iframe');
  const name = frame.getByRole('textbox', { name: 'Full name', exact: true });
  await name.fill('Ann');
  for (const field of ['Date of birth', 'Known allergies', 'Place and date'])
    await frame.getByRole('textbox', { name: field, exact: true }).fill('x');
  await frame.getByRole('button', { name: 'Signature of the patient' }).click();
  await frame.locator('.surface').click();
  await frame.getByRole('button', { name: 'Done' }).click();
  await tab.getByRole('button', { name: 'Save and Send', exact: true }).click();
  await tab.getByText('your browser gives away false ones').waitFor();
  expect(await name.inputValue()).toBe('Ann');
  // An empty list proves something only after the message has appeared, when the attempt to save
  // is over.
  expect(await control.received('mergePages')).toEqual([]);
});
