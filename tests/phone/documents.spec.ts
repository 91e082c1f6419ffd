/*
 * Opens a scanner's pictures in the viewer and then a PDF, once for each phone system. On Android
 * it goes on to check that the back button closes a dialog inside the PDF and not the PDF itself.
 */
import { expect, test } from '../support/fixtures';
import { openPdf } from '../support/open-pdf';
import { onPhone, startOnPhone } from '../support/phone-buttons';

for (const system of ['ios', 'android'] as const)
  test(`${system} shows a PDF and the pictures of a scanner`, async ({ control, page }) => {
    await startOnPhone(page, system, control);
    await page.locator('#sectionTabStrip [data-section=profile]').click();
    await page.locator('#profile-images').click();

    await page.getByRole('button', { name: /Head scan/ }).click();
    await page.locator('#view-image').getByRole('button', { name: 'Actions' }).click();
    // The wait starts before the click and is awaited after it; otherwise the window could open
    // before anybody listens.
    const opened = page.waitForEvent('popup');
    await page.getByRole('dialog').getByRole('button', { name: 'Display in viewer' }).click();
    const viewer = await opened;
    // Requires a canvas in a viewport that is no longer busy, so a viewer that is still loading
    // doesn't pass.
    await expect(viewer.locator('.viewport[aria-busy="false"] canvas')).toBeVisible();
    await viewer.close();

    const pdf = await openPdf(page, control, 'consent.pdf', 'sign');
    // What follows needs the back button, which only the Android run presses.
    if (system === 'ios') return;
    await pdf.getByRole('button', { name: 'Signature' }).click();
    await expect(pdf.getByRole('dialog')).toBeVisible();
    await onPhone(page, 'pressBack');
    await expect(pdf.getByRole('dialog')).toBeHidden();
    await expect(pdf.locator('[data-page="0"] canvas')).toBeVisible();
  });
