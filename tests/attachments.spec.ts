/*
 * Follows pictures and documents from the patient's choice until they stand in the conversation as
 * sent messages. The helpers open a thread, choose a photo from the device or open the stored
 * documents, and the tests then delay, refuse or hold back requests to catch the states in
 * between. What the page shows is compared with the messages that the service has received, so
 * that a loss or a duplicate is noticed. Further tests cover forms that are filled in or signed on
 * the way out.
 */
import { readFileSync } from 'node:fs';
import type { Locator, Page } from '@playwright/test';
import type { ImageRecord } from '../src/documents';
import { expect, test } from './support/fixtures';

const photo = {
  name: 'arm.jpg',
  mimeType: 'image/jpeg',
  buffer: readFileSync(new URL('../service/demo/files/rash.jpg', import.meta.url)),
};

const rows = (page: Page) => page.locator('#tabstrip-messages .thread-row');
const thread = (page: Page) => page.locator('#doctor-thread');
/**
 * Finds only documents in the patient's own messages that have been sent; those still on their way
 * are found by `outgoing`.
 */
const own = (page: Page) => thread(page).locator('.message .is-mine .message-documents');
const outgoing = (page: Page) => thread(page).locator('.outgoing');

async function openThread(page: Page, name: RegExp) {
  await rows(page).filter({ hasText: name }).first().click();
  // The text box shows that the conversation is open, so that callers can act in it at once.
  await expect(thread(page).getByRole('textbox')).toBeVisible();
}

async function choosePhoto(page: Page) {
  // Waiting for the file chooser begins before the press that opens it, otherwise the event could
  // pass unnoticed.
  const chooser = page.waitForEvent('filechooser');
  await thread(page).getByRole('button', { name: 'Upload from device' }).click();
  await page.getByRole('button', { name: 'Upload image' }).click();
  await (await chooser).setFiles([photo]);
  await page.locator('#select-image-preview').getByRole('button', { name: 'Send' }).click();
}

async function openStored(page: Page, isMobile: boolean) {
  // A phone has room for only one button, which opens a menu.
  if (isMobile) await thread(page).getByRole('button', { name: 'Upload from device' }).click();
  await page.getByRole('button', { name: 'Share from Images and documents' }).click();
}

const stored = (page: Page, name: RegExp) => page.locator('#attach-image').getByRole('button', { name });
const sendStored = (page: Page) => page.locator('#attach-image').getByRole('button', { name: 'Send', exact: true });

test('a picture is seen while it is sent, waits when it fails, and arrives once, also after the user has left', async ({
  page,
  control,
  openHome,
}) => {
  await openHome(page, { hash: '#tabstrip-messages' });
  await openThread(page, /Martin/);
  // The delay leaves time to see the picture and "Uploading" before the failure arrives.
  await control.disturb('saveImage', { delay: 500, status: 500 });
  await choosePhoto(page);
  // A picture with an empty alternative text has no role of an image, so it is looked up by its
  // tag as well.
  await expect(outgoing(page).getByRole('img').or(outgoing(page).locator('img'))).toHaveJSProperty('complete', true);
  await expect(outgoing(page)).toContainText('Uploading');
  await page.getByRole('button', { name: 'OK', exact: true }).click();

  // This upload succeeds, but slowly enough for the user to leave the conversation while it is
  // still running.
  await control.disturb('saveImage', { delay: 700 });
  await outgoing(page).getByRole('button', { name: 'Try again' }).click();
  await thread(page).getByText('Messages', { exact: true }).click();
  await expect(thread(page)).toBeHidden();
  // Counted while the conversation is closed: sending must not depend on its view being open.
  await expect.poll(async () => (await control.received('newMessage')).length).toBe(1);
  await openThread(page, /Martin/);
  await expect(outgoing(page)).toHaveCount(0);
  // The viewer must show the picture in full size, so that small print can be read at once.
  await own(page).last().getByRole('button').click();
  await expect(page.locator('#view-image img')).toHaveJSProperty('naturalWidth', 720);
  // Counts once more at the end, because a second copy could have gone out after the first count,
  // for instance when the conversation was opened again.
  expect(await control.received('newMessage')).toHaveLength(1);
});

test('while a picture is on its way one writes to another doctor, and below it', async ({
  page,
  openHome,
  isMobile,
}) => {
  test.skip(!isMobile, 'the same on every screen');
  const text = thread(page).getByText('This is my left arm', { exact: true });
  const isPicture = /arm\.jpg/;
  // The two routes fix the order of events by what is on the screen and not by waiting times. The
  // upload goes on only when Dr. Weber's conversation is open, and the picture's message only when
  // the text below it can be seen.
  await page.route('**/saveImage', async (route) => {
    await expect(thread(page).locator('h1')).toContainText('Weber');
    await route.continue();
  });
  await page.route('**/newMessage', async (route) => {
    // Only the message that names the photo is held back. The text messages pass at once, since
    // holding them too would change what is tested. The longer limit covers the typing and the way
    // back to the first conversation.
    if (isPicture.test(route.request().postData()!)) await expect(text).toBeVisible({ timeout: 20_000 });
    await route.continue();
  });
  await openHome(page, { hash: '#tabstrip-messages' });
  await openThread(page, /Martin/);
  // Set up before the photo is chosen, so the request can't be missed. It is awaited with the
  // cursor in the other doctor's box, which places the typing after the moment when the picture's
  // message goes out.
  const isSending = page.waitForRequest('**/newMessage');
  await choosePhoto(page);
  await thread(page).getByText('Messages', { exact: true }).click();
  await openThread(page, /Weber/);
  const box = thread(page).getByRole('textbox');
  await box.click();
  await isSending;
  await page.keyboard.type('I have a fever', { delay: 50 });
  // Every letter must be there: the picture's progress in one conversation may not take the focus
  // or the text from another.
  await expect(box).toHaveValue('I have a fever');

  await thread(page).getByText('Messages', { exact: true }).click();
  await openThread(page, /Martin/);
  await expect(outgoing(page)).toContainText('Sending');
  await box.fill('This is my left arm');
  await thread(page).getByRole('button', { name: 'Send', exact: true }).click();
  // Once the text is visible, the route lets the picture go, and both messages have to leave the
  // outgoing ones.
  await expect(outgoing(page)).toHaveCount(0);
  await expect(box).toHaveValue('');
});

test('stored documents go out together, without one that another device has deleted', async ({
  page,
  control,
  openHome,
  isMobile,
}) => {
  await openHome(page, { hash: '#tabstrip-messages' });
  await openThread(page, /Martin/);
  await openStored(page, isMobile);
  // Sending without a selection must lead to a hint and send nothing.
  await sendStored(page).click();
  await expect(page.getByText('Please select existing image or add new image')).toBeVisible();
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  await stored(page, /Rash/).click();
  await stored(page, /Knee, right/).click();
  await stored(page, /Vaccination/).click();
  const images = await control.records('image');
  const idOf = (name: RegExp) => images.find(({ description }) => name.test(String(description)))!._id;
  // Deletes the document after it was selected, so the page still offers it and learns of the loss
  // only when it sends.
  await control.removeRecord('image', idOf(/Vaccination/));
  // If the service can't say whether a document still exists, the document stays selected.
  await control.disturb(`image/${idOf(/Rash/)}`, { status: 429 });
  await sendStored(page).click();
  await expect(page.getByText('This was ended or deleted on another device')).toBeVisible();
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  await expect(stored(page, /Vaccination/)).toBeHidden();
  // If the patient goes back before the reply arrives, the documents are still sent, and the conversation stays open.
  await control.disturb(`image/${idOf(/Rash/)}`, { delay: 1000 });
  await sendStored(page).click();
  await page.goBack();
  // Three were selected and one was deleted, so two remain. They must arrive in a single message,
  // which also shows that the refused attempt before sent nothing.
  await expect(own(page).last().locator('.image-box')).toHaveCount(2);
  await expect.poll(async () => (await control.received('newMessage')).length).toBe(1);
  await expect(thread(page)).toBeVisible();
});

test('pictures stay in their place, whatever the size of letters', async ({ page, control, openHome, isMobile }) => {
  test.skip(isMobile, 'There they have as much room as the page.');
  // The smaller letters are set as soon as the document is parsed, before the conversation is
  // drawn. Sizes that depend on the letters shrink with them, and the pictures must still fit.
  await page.addInitScript(() =>
    addEventListener('DOMContentLoaded', () => (document.documentElement.style.fontSize = '12px')),
  );
  await control.doctorWrites({ kind: 'pictures' });
  await openHome(page, { hash: '#tabstrip-messages' });
  await openThread(page, /Weber/);
  const place = page.locator('.message-documents').last();
  const endOf = (part: Locator) => part.evaluate((element) => Math.round(element.getBoundingClientRect().right));
  // Waits for all three pictures first, because the measurement below is taken once and isn't
  // repeated.
  await expect(place.locator('.image-box')).toHaveCount(3);
  // Compares the right edges in whole pixels, so that fractions of a pixel from the layout don't
  // count as overflow.
  expect(await endOf(place.locator('.image-box').last())).toBeLessThanOrEqual(await endOf(place));
});

test('a form is filled in before it goes out', async ({ page, control, openHome, isMobile }) => {
  test.skip(isMobile, 'the size of the page makes no difference');
  const images = (await control.records('image')) as unknown as ImageRecord[];
  const form = images.find(({ images }) => images[0]!.name === 'consent.pdf')!;
  // Takes the filled-in elements of the stored form and hands them back as elements to edit, so
  // that choosing the form leads to the page for filling it in and not straight to sending.
  const elementsEdit = form.docPdfData!.elementsFill!;
  await control.changeRecord('image', form._id, { received: false, docPdfData: { elementsEdit } });
  await openHome(page, { hash: '#tabstrip-messages' });
  await openThread(page, /Martin/);
  await openStored(page, isMobile);
  await stored(page, /consent/i).click();
  await sendStored(page).click();
  const frame = page.frameLocator('#pdf-iframe iframe');
  await frame.getByRole('textbox', { name: 'Full name' }).fill('Maria Jensen');
  await page.getByRole('button', { name: 'Save and Send' }).click();
  await expect(own(page).getByRole('button', { name: /consent/ })).toBeVisible();
  // After the form has gone out, the list of stored documents must be closed too, so the patient
  // is back in the conversation.
  await expect(page.locator('#attach-image')).toBeHidden();
});

test('a document that the doctor wants signed opens for that, and is signed on one device only', async ({
  page,
  control,
  openHome,
  isMobile,
}) => {
  test.skip(isMobile, 'the size of the page makes no difference');
  const records = (await control.records('image')) as unknown as ImageRecord[];
  const form = records.find(({ images }) => images[0]!.name === 'consent.pdf')!;
  // The doctor's request and the signed copy below use the same share, which puts both into one
  // conversation.
  const shareId = (await control.records('share'))[1]!._id;
  await control.doctorWrites({
    shareId,
    fields: {
      message: 'Please sign',
      images: [{ ...form, docPdfData: { ...form.docPdfData, forPatient: true, waitingSign: true } }],
    },
  });
  await openHome(page, { hash: '#tabstrip-messages' });
  await openThread(page, /Please sign/);
  await thread(page)
    .getByRole('button', { name: /consent/ })
    .last()
    .click();
  // The first page must be drawn before the copy is added. Otherwise the document might be known
  // as signed before it opens, and the refusal on saving wouldn't be tested.
  await expect(page.frameLocator('#pdf-iframe iframe').locator('[data-page="0"] canvas')).toBeVisible();

  // Stands for the result from another device. It has an id of its own, and only
  // `signedDocumentId` ties it to the document that is open here.
  const copy = { ...form, _id: 'signed-elsewhere', docPdfData: null };
  await control.addRecord('message', {
    shareId,
    isOutgoing: true,
    date: new Date().toISOString(),
    images: [copy],
    customMessageData: { signedDocumentId: form._id },
  });
  await page.getByRole('button', { name: 'Save and Send' }).click();
  await expect(page.getByText('This was already signed or answered.')).toBeVisible();
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  // The copy from the other device is shown as the patient's own, and the request to sign is gone.
  await expect(own(page).getByRole('button', { name: /consent/ })).toBeVisible();
  await expect(page.getByText('Sign document')).toBeHidden();
});
