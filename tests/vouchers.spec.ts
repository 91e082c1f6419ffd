/*
 * Checks the voucher screen of the profile: replacing an old voucher, entering a first one, and
 * what happens when the service can't be reached. Both tests start from the profile, prepare the
 * stored voucher through `control` and then work with codes typed into the page. The card on the
 * screen shows whether a code was accepted.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './support/fixtures';

const TITLE = 'Vouchers and Insurance policies';

test.beforeEach(async ({ page, openHome }) => {
  await openHome(page, { hash: '#tabstrip-profile' });
});

const openVouchers = (page: Page) => page.getByRole('button', { name: TITLE }).click();
const card = (page: Page) => page.locator('#user-voucher .card');

test('a voucher that is used up or expired makes room for a new one', async ({ page, control }) => {
  const old = { voucherCode: 'OLD', voucherPolicy: 'p', consultationsCount: 5, expiryDate: '2020-03-01' };
  await control.change({ customData: { patientVoucher: { ...old, remainingCount: 0 } } });
  // The home page was opened before the record changed, so it has to be loaded again to show the
  // old voucher.
  await page.reload();
  await openVouchers(page);
  await expect(card(page)).toContainText('Depleted');

  await page.getByRole('button', { name: 'Add new voucher' }).click();
  const code = page.getByLabel('Voucher code');
  const message = page.getByRole('alertdialog');
  // Submits with the Enter key. The form must stay usable after each refusal, as four codes are
  // entered in a row without leaving the screen.
  const enter = async (text: string) => {
    await code.fill(text);
    await code.press('Enter');
  };
  await enter('nothing');
  await expect(message).toContainText('No voucher was found with this code.');
  // The key goes to whatever has the focus, so the message closes only if it has taken the focus.
  await page.keyboard.press('Enter');
  await control.disturb('/claimPatientVoucher', { drop: true });
  await enter('HEALTH-5');
  await expect(message).toBeVisible();
  await page.keyboard.press('Enter');
  // A lost request must not cost the user the code that was typed.
  await expect(code).toHaveValue('HEALTH-5');
  await enter('HEALTH-OLD');
  await expect(page.getByText('This voucher has expired.')).toBeVisible();

  // The screen of the old voucher must show the new one, without a second screen on the way back.
  await enter('HEALTH-5');
  await expect(card(page)).toContainText('Active');
  await expect(card(page)).toContainText('5 of 5');
  // One press of Back must lead to the profile; a second voucher screen in the history would stop
  // it halfway.
  await page.locator('#user-voucher').getByRole('link', { name: 'Back' }).click();
  await expect(page.getByRole('button', { name: TITLE })).toBeVisible();
  // Loading the page again proves that the new voucher was stored and not merely drawn.
  await page.reload();
  await openVouchers(page);
  await expect(card(page)).toContainText('HEALTH-5');
});

test('without a voucher the screen asks for a code; without the service it says so and goes back', async ({
  page,
  control,
}) => {
  await control.disturb('/getPatientVoucher', { drop: true });
  await openVouchers(page);
  await expect(page.getByRole('alertdialog')).toBeVisible();
  await page.keyboard.press('Enter');
  await expect(page.getByRole('button', { name: TITLE })).toBeVisible();

  await control.change({ customData: { patientVoucher: undefined } });
  // The open page keeps a copy of the record in its own memory. There is no reload here, so the
  // voucher has to be removed from both places.
  await page.evaluate(() => {
    delete (globalThis as unknown as { vemo: { customData: { patientVoucher?: object } } }).vemo.customData
      .patientVoucher;
  });
  await openVouchers(page);
  await page.getByLabel('Voucher code').fill('POLICY-2000');
  await page.getByRole('button', { name: 'Continue' }).click();
  await expect(card(page)).toContainText('Harbour Health Insurance');
  // A policy has no number of consultations to count down, unlike the voucher with its 5 of 5.
  await expect(card(page)).not.toContainText('Remaining');
});
