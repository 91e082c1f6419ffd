import type { Page } from '@playwright/test';
import type { Control } from './support/control';
import { expect, test } from './support/fixtures';
import { insideThePhone } from './support/phone';

const LIST = { hash: '#tabstrip-messages' };

test.beforeEach(({ isMobile }, { title }) => {
  test.skip(isMobile !== title.startsWith('the phone'), 'the size of the page makes no difference');
});

const thread = (page: Page) => page.locator('#doctor-thread');
const choice = (page: Page) => page.locator('#pay-consultation');

/** The conversation with a doctor who takes no voucher. */
async function shareOf(control: Control, doctor: string): Promise<string> {
  const shares = await control.records('share');
  return shares.find(({ associatedDoctor }) => JSON.stringify(associatedDoctor ?? '').includes(doctor))!._id;
}

async function openRequest(page: Page): Promise<void> {
  await page.getByText('Dr. Paul Martin').first().click();
  await thread(page).getByRole('button', { name: 'Accept' }).click();
  await expect(choice(page)).toContainText('£52.50');
}

/** Presses "Pay", and answers the provider's page once it is there. */
async function pay(page: Page, press: () => Promise<unknown>): Promise<Page> {
  const [provider] = await Promise.all([page.waitForEvent('popup'), press()]);
  await provider.getByRole('button', { name: 'Cancel' }).waitFor();
  return provider;
}

test.describe('a doctor’s request', () => {
  test.beforeEach(async ({ page, control, openHome }) => {
    await control.change({ answerTime: 0 });
    await control.doctorWrites({ kind: 'payment', shareId: await shareOf(control, 'Martin') });
    await openHome(page, LIST);
  });

  test('is paid by card, with a second press and a reload on the way: one order, one payment', async ({
    page,
    control,
  }) => {
    await openRequest(page);
    const provider = await pay(page, () => choice(page).getByRole('button', { name: 'Pay with card' }).dblclick());
    await expect(provider.getByText('£52.50')).toBeVisible();
    await expect(thread(page)).toBeVisible();
    await page.reload();
    await page.getByRole('button', { name: 'Messages' }).waitFor();
    await provider.getByRole('button', { name: 'Pay' }).click();
    await provider.getByText('Payment successful').waitFor();
    await page.getByRole('button', { name: 'Messages' }).click();
    await page.getByText('Dr. Paul Martin').first().click();
    await expect(thread(page).locator('.payment')).toContainText('Paid');
    await expect(thread(page).getByText('Payment sent')).toHaveCount(1);
    expect(await control.received('requestStripe')).toHaveLength(1);
  });

  test('stays when the payment is cancelled, its window closed or blocked, and can be declined', async ({ page }) => {
    await openRequest(page);
    const press = () => choice(page).getByRole('button', { name: 'Pay with card' }).click();
    const provider = await pay(page, press);
    await Promise.all([provider.waitForEvent('close'), provider.getByRole('button', { name: 'Cancel' }).click()]);
    await thread(page).getByRole('button', { name: 'Accept' }).click();
    await (await pay(page, press)).close();

    await page.evaluate(() => {
      window.open = () => null;
    });
    await thread(page).getByRole('button', { name: 'Accept' }).click();
    await press();
    await expect(page.getByRole('alertdialog')).toContainText('There was a problem while loading');
    await page.keyboard.press('Enter');
    await thread(page).getByRole('button', { name: 'Decline' }).click();
    await page.getByRole('alertdialog').getByRole('button', { name: 'Decline' }).click();
    await expect(thread(page).locator('.payment')).toContainText('Declined');
  });
});

test('every provider is paid in its own window, which closes', async ({ page, control, openHome }) => {
  await control.change({ answerTime: 0 });
  const shareId = await shareOf(control, 'Martin');
  await openHome(page, LIST);
  await page.getByText('Dr. Paul Martin').first().click();
  const providers = ['stripe', 'paymaya', '1merchant', 'paypal', 'paymayawallet', 'epay', 'borica'];
  for (const paymentProvider of providers) {
    const options = { paymentProvider, price: 20, currency: 'EUR', shareId };
    const provider = await pay(page, () =>
      page.evaluate(`VemoraPatientApp.Lib.Payments.startNewPayment(${JSON.stringify(options)})`),
    );
    await Promise.all([provider.waitForEvent('close'), provider.getByRole('button', { name: 'Pay' }).click()]);
  }
  await expect(thread(page).locator('.system-note', { hasText: "You've paid 20 €" })).toHaveCount(providers.length);
});

test('a voucher pays once for two presses', async ({ page, control, openHome }) => {
  await control.change({ answerTime: 0 });
  await control.doctorWrites({ kind: 'payment', shareId: await shareOf(control, 'Weber') });
  await openHome(page, LIST);
  await page.getByText('Dr. Anna Weber').first().click();
  await expect(thread(page)).toContainText('Pay with Vemora voucher');
  await thread(page).getByRole('button', { name: 'Accept' }).dblclick();
  await expect(thread(page)).toContainText('Paid with Vemora voucher');
  expect(await control.received('usePatientVoucher')).toHaveLength(1);
});

test('the next consultation is paid before the patient writes', async ({ page, control, openHome }) => {
  const shareId = await shareOf(control, 'Petrov');
  await control.change({ answerTime: 0, customData: { consultationEndTime: 86_400_000, patientVoucher: null } });
  await control.changeRecord('share', shareId, { payments: [] });
  await openHome(page, LIST);
  await page.getByText('Dr. Ivan Petrov').first().click();
  await expect(thread(page).getByRole('textbox')).toHaveCount(0);
  await thread(page).getByRole('button', { name: 'Start consultation' }).click();
  await page.locator('#doctor-prepayment-help').getByRole('button', { name: 'Continue' }).click();
  await page.locator('#doctor-followup-period').getByRole('button', { name: 'Continue' }).click();
  await choice(page).getByText('16 hours').click();
  const provider = await pay(page, () => choice(page).getByRole('button', { name: 'Pay with card' }).click());
  await Promise.all([provider.waitForEvent('close'), provider.getByRole('button', { name: 'Pay' }).click()]);
  await expect(thread(page)).toContainText("You've paid 45 лв. for a consultation");
  await expect(thread(page).getByRole('textbox')).toBeVisible();
});

test('the phone’s application pays in the phone’s browser', async ({ page, control, openHome }) => {
  await control.doctorWrites({ kind: 'payment', shareId: await shareOf(control, 'Martin') });
  await insideThePhone(page);
  await openHome(page, LIST);
  await openRequest(page);
  const provider = await pay(page, () => choice(page).getByRole('button', { name: 'Pay with card' }).click());
  await provider.getByRole('button', { name: 'Pay' }).click();
  await expect(thread(page).locator('.payment')).toContainText('Paid');
});
