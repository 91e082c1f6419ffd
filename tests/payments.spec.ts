/*
 * Pays doctors' requests, consultations and subscriptions through the pages of payment providers,
 * and checks that one payment results even after double presses, reloads, refusals and lost
 * answers. The tests first prepare the service's records through `control`, then open the messages
 * or the profile. `pay` hands over the provider's window, in which a test presses a button and
 * then waits for the window to close or to show the result. For a phone, `leaveFor` and `comeBack`
 * enclose the time in that window.
 */
import type { Page } from '@playwright/test';
import type { Control } from './support/control';
import { expect, test } from './support/fixtures';
import { insideThePhone } from './support/phone';

const LIST = { hash: '#tabstrip-messages' };

// Tests whose title begins with "the phone" run on the mobile page, and the others on the wide
// one. For "a browser pays by stripe…" on a mobile page, `true !== false` holds, so it is skipped
// there.
test.beforeEach(({ isMobile }, { title }) => {
  test.skip(isMobile !== title.startsWith('the phone'), 'the size of the page makes no difference');
});

const thread = (page: Page) => page.locator('#doctor-thread');
const choice = (page: Page) => page.locator('#pay-consultation');
const card = (page: Page) => thread(page).locator('.payment');

/** Resolves with the id of the patient's conversation with a doctor. */
async function shareOf(control: Control, doctor: string): Promise<string> {
  // The doctor is searched for as JSON text, so the name may stand in any field. If no share
  // matches, reading `_id` throws and the test fails at this point.
  const shares = await control.records('share');
  return shares.find(({ associatedDoctor }) => JSON.stringify(associatedDoctor ?? '').includes(doctor))!._id;
}

/**
 * Leaves the choice of payment means open, which the callers need for their next press.
 */
async function openRequest(page: Page): Promise<void> {
  await page.getByText('Dr. Paul Martin').first().click();
  await thread(page).getByRole('button', { name: 'Accept' }).click();
  await expect(choice(page)).toContainText('£52.50');
}

/** Presses "Pay" and resolves with the provider's page once it has loaded. */
async function pay(page: Page, press: () => Promise<unknown>): Promise<Page> {
  // Listens for the window before the press, because it may open while the press is still being
  // carried out.
  const [provider] = await Promise.all([page.waitForEvent('popup'), press()]);
  // The popup event comes before the page in the window has loaded, so a button of that page is
  // awaited as well.
  await provider.getByRole('button', { name: 'Cancel' }).waitFor();
  return provider;
}

/** Simulates that the phone's browser is in front. Its pages have no access to the application. */
async function leaveFor(page: Page, provider: Page): Promise<void> {
  await page.evaluate(() => document.dispatchEvent(new Event('pause')));
  // Without an opener, the provider's page can't report its result straight to the application,
  // which has to learn of it in another way.
  await provider.evaluate(() => Object.assign(window, { opener: null }));
}

async function comeBack(page: Page, provider: Page): Promise<void> {
  // The window closes before the application hears that it is in front again, in the order in
  // which a patient would return.
  await provider.close();
  await page.evaluate(() => document.dispatchEvent(new Event('resume')));
}

test.describe('a doctor’s request', () => {
  test.beforeEach(async ({ page, control, openHome }) => {
    // An answer time of 0 keeps the doctors from replying, so no message of theirs gets between
    // the steps.
    await control.change({ answerTime: 0 });
    // This doctor accepts no vouchers.
    await control.doctorWrites({ kind: 'payment', shareId: await shareOf(control, 'Martin') });
    await openHome(page, LIST);
  });

  test('is paid by card, with a second press and a reload on the way: one order, one payment', async ({
    page,
    control,
  }) => {
    await openRequest(page);
    // Both presses of the double click happen before the window is awaited to its end. The count
    // of `requestStripe` at the end of the test shows that they led to one order.
    const provider = await pay(page, () => choice(page).getByRole('button', { name: 'Pay with card' }).dblclick());
    await expect(provider.getByText('£52.50')).toBeVisible();
    await expect(thread(page)).toBeVisible();
    // The reload discards what the page remembers of the payment while the provider's window is
    // still open. The payment must nevertheless arrive in the conversation.
    await page.reload();
    await page.getByRole('button', { name: 'Messages' }).waitFor();
    await provider.getByRole('button', { name: 'Pay' }).click();
    await provider.getByText('Payment successful').waitFor();
    await expect(provider.getByText('£52.50')).toBeVisible();
    await page.getByRole('button', { name: 'Messages' }).click();
    await page.getByText('Dr. Paul Martin').first().click();
    await expect(card(page)).toContainText('Paid');
    await expect(thread(page).getByText('Payment sent')).toHaveCount(1);
    expect(await control.received('requestStripe')).toHaveLength(1);
  });

  test('stays when the payment is given up or its window blocked, and can be declined', async ({ page }) => {
    // A function, because the press is repeated for each new attempt, after "Accept" has opened
    // the choice again.
    const press = () => choice(page).getByRole('button', { name: 'Pay with card' }).click();
    await openRequest(page);
    // This window is left open on purpose, as a patient might who returns to the conversation
    // without paying.
    const left = await pay(page, press);
    await thread(page).getByRole('button', { name: 'Accept' }).click();
    // The first window must close, because otherwise the patient could pay in both.
    const [again] = await Promise.all([pay(page, press), left.waitForEvent('close')]);
    await again.close();

    // From here on, opening a window gives null, as it does when a browser blocks it. The
    // replacement must come after the two attempts that need real windows.
    await page.evaluate(() => {
      window.open = () => null;
    });
    await thread(page).getByRole('button', { name: 'Accept' }).click();
    await press();
    await expect(page.getByRole('alertdialog')).toContainText('There was a problem while loading');
    // Closes the message, so that the request beneath it can be used again.
    await page.keyboard.press('Enter');
    await thread(page).getByRole('button', { name: 'Decline' }).click();
    await page.getByRole('alertdialog').getByRole('button', { name: 'Decline' }).click();
    await expect(card(page)).toContainText('Declined');
  });
});

/**
 * With two places, these eight names give 16 tests. The hook at the top skips the half that
 * belongs to the other kind of page.
 */
const providers = ['stripe', 'paymaya', 'hyperpay', '1merchant', 'paypal', 'paymayawallet', 'epay', 'borica'];

for (const place of ['a browser', 'the phone'])
  for (const paymentProvider of providers)
    test(`${place} pays by ${paymentProvider}, once, after a refusal and a change of mind`, async ({
      page,
      control,
      openHome,
    }) => {
      const isPhone = place === 'the phone';
      const shareId = await shareOf(control, 'Martin');
      await control.change({ answerTime: 0 });
      await control.doctorWrites({ kind: 'payment', shareId });
      if (isPhone) await insideThePhone(page);
      await openHome(page, LIST);
      await page.getByText('Dr. Paul Martin').first().click();
      // The payment is started through the application's own function, so a test can name any
      // provider without it being among the offered buttons.
      const options = { paymentProvider, price: 52.5, currency: 'GBP', shareId };
      // The success comes last, because each round begins by expecting that the request can still
      // be accepted.
      for (const [button, result] of [
        ['Refuse the card', 'Payment failed'],
        ['Cancel', 'Payment canceled'],
        ['Pay', 'Payment successful'],
      ] as const) {
        await expect(card(page).getByRole('button', { name: 'Accept' })).toBeVisible();
        const provider = await pay(page, () =>
          page.evaluate(`VemoraPatientApp.Lib.Payments.startNewPayment(${JSON.stringify(options)})`),
        );
        // Must follow `pay`, which resolves when the provider's page has loaded, since the opener
        // is removed from that page.
        if (isPhone) await leaveFor(page, provider);
        // Tells how the end of an attempt shows. On the phone and with 'hyperpay' the window stays
        // and displays the result. With '1merchant' in a browser it stays after a refusal, but
        // closes after "Cancel" and "Pay". The other providers' windows close in a browser
        // whatever the button.
        const staysOpen =
          isPhone ||
          paymentProvider === 'hyperpay' ||
          (paymentProvider === '1merchant' && button === 'Refuse the card');
        const end = staysOpen ? provider.getByText(result).waitFor() : provider.waitForEvent('close');
        // The wait has begun before the click, so a window that closes at once isn't missed.
        // Without `exact`, "Pay" would also match longer names that contain it.
        await Promise.all([end, provider.getByRole('button', { name: button, exact: true }).click()]);
        if (isPhone) await comeBack(page, provider);
        // A refusal by 'borica' in a browser brings up a message in the application. It must be
        // closed before the next round, which uses the conversation beneath it.
        if (paymentProvider !== 'borica' || isPhone || button !== 'Refuse the card') continue;
        await expect(page.getByRole('alertdialog')).toContainText('Expired card');
        await page.keyboard.press('Enter');
      }
      // After three attempts there must be one message about a payment, so neither the refusal nor
      // the cancellation may have left one.
      await expect(card(page)).toContainText('Paid');
      await expect(thread(page).getByText('Payment sent')).toHaveCount(1);
    });

/** Paid consultation that ended long ago, whatever its duration. */
const consultationOfOld = { id: 'old', status: 2, settleDate: '2020-01-01T09:00:00.000Z' };

/**
 * Valid while the tests run: it begins when the module is loaded, ends 86,400,000 ms or one day
 * later, and has all 3 of its consultations left.
 */
const subscription = {
  planConsultations: 3,
  planMonths: 3,
  remainingCount: 3,
  date: new Date().toISOString(),
  expiryDate: new Date(Date.now() + 86_400_000).toISOString(),
  subscriptionPrice: { price: 130, currency: 'EUR' },
};

for (const place of ['a browser', 'the phone'])
  for (const [means, operation, offer, paid] of [
    ['a voucher', 'usePatientVoucher', 'Pay with Vemora voucher', 'Paid with Vemora voucher'],
    [
      'a subscription',
      'useSubscriptionCredit',
      'Use one consultation from your subscription plan',
      'Paid via subscription',
    ],
  ] as const)
    test(`${place} pays by ${means}, once for two presses, also when the answer is lost`, async ({
      page,
      control,
      openHome,
    }) => {
      const shareId = await shareOf(control, 'Weber');
      await control.change({ answerTime: 0 });
      // The voucher is removed before the subscription is added, so that the conversation offers
      // the subscription.
      if (means === 'a subscription') {
        await control.change({ customData: { patientVoucher: null } });
        await control.changeRecord('share', shareId, { currentSubscription: subscription });
      }
      await control.doctorWrites({ kind: 'payment', shareId });
      // With `after`, the service carries out the operation and just the answer is dropped. The
      // application must find out that the payment succeeded, because sending it again could use
      // up a second voucher or credit.
      await control.disturb(operation, { drop: true, after: true });
      if (place === 'the phone') await insideThePhone(page);
      await openHome(page, LIST);
      await page.getByText('Dr. Anna Weber').first().click();
      await expect(thread(page)).toContainText(offer);
      await thread(page).getByRole('button', { name: 'Accept' }).dblclick();
      await expect(thread(page)).toContainText(paid);
      await expect(page.getByRole('alertdialog')).toBeHidden();
      // One request in all: neither the second press nor the lost answer may cause another.
      expect(await control.received(operation)).toHaveLength(1);
    });

test('the next consultation is paid before the patient writes, by card or not at all', async ({
  page,
  control,
  openHome,
}) => {
  const shareId = await shareOf(control, 'Petrov');
  // Without a voucher, the card is what remains to pay with.
  await control.change({ answerTime: 0, customData: { consultationEndTime: 86_400_000, patientVoucher: null } });
  await control.changeRecord('share', shareId, { payments: [consultationOfOld] });
  await openHome(page, LIST);
  await page.getByText('Dr. Ivan Petrov').first().click();
  // The first round gives the payment up and the second completes it.
  for (const answer of ['Cancel', 'Pay']) {
    // In the second round this also proves that a cancelled payment doesn't let the patient write.
    await expect(thread(page).getByRole('textbox')).toHaveCount(0);
    await thread(page).getByRole('button', { name: 'Start consultation' }).click();
    await page.locator('#doctor-prepayment-help').getByRole('button', { name: 'Continue' }).click();
    await page.locator('#doctor-followup-period').getByRole('button', { name: 'Continue' }).click();
    await choice(page).getByText('16 hours').click();
    const provider = await pay(page, () => choice(page).getByRole('button', { name: 'Pay with card' }).click());
    await Promise.all([provider.waitForEvent('close'), provider.getByRole('button', { name: answer }).click()]);
  }
  await expect(thread(page)).toContainText("You've paid €45 for a consultation");
  await expect(thread(page).getByRole('textbox')).toBeVisible();
});

test('a doctor’s plan is bought by card', async ({ page, control, openHome }) => {
  await control.change({ answerTime: 0 });
  // The current subscription is removed first, because this test needs the plan to be on offer.
  await control.changeRecord('share', await shareOf(control, 'Weber'), { currentSubscription: null });
  await openHome(page, LIST);
  await page.getByText('Dr. Anna Weber').first().click();
  await thread(page).getByRole('heading', { name: 'Dr. Anna Weber' }).getByRole('button').click();
  await page.getByRole('button', { name: 'Subscribe' }).click();
  await page.locator('#doctor-subscription-help').getByRole('button', { name: 'Continue' }).click();
  const plans = page.locator('#pay-subscription');
  await plans.getByText('A year with your heart').click();
  const provider = await pay(page, () => plans.getByRole('button', { name: 'Pay with card' }).click());
  await expect(provider.locator('main')).toContainText(/Subscription\s*€350.00/);
  await Promise.all([provider.waitForEvent('close'), provider.getByRole('button', { name: 'Pay' }).click()]);
  await expect(thread(page)).toContainText('Your subscription has begun: 10 consultations within 12 months.');
});

test('a card subscription is taken, paid by another card, and cancelled', async ({ page, openHome }) => {
  // The settings are added behind the real script and so take effect over its own. The route must
  // exist before the page is opened, which loads that script.
  await page.route('**/config.js', async (route) => {
    const script = await (await route.fetch()).text();
    const settings = 'featuresConfig = { enableSubscriptions: true, enableSubscriptionsSelfSubscribe: true };';
    await route.fulfill({ contentType: 'text/javascript', body: `${script};${settings}` });
  });
  await openHome(page, { hash: '#tabstrip-profile' });
  await page.getByRole('button', { name: 'Subscriptions' }).click();
  const list = page.locator('#tabstrip-profile-subscriptions');
  await list.getByRole('button', { name: 'New subscription' }).click();
  const offer = page.locator('#tabstrip-profile-add-subscription');
  await offer.getByText('Vemora Family').click();
  const order = await pay(page, () => offer.getByRole('button', { name: 'Proceed with payment' }).click());
  await expect(order.locator('main')).toContainText(/Vemora Family\s*€79.50/);
  await Promise.all([order.waitForEvent('close'), order.getByRole('button', { name: 'Pay' }).click()]);
  // Takes the last item, in case the list already has a subscription of that name. A locator is
  // evaluated anew at each use, so it still finds the item after its state has changed.
  const taken = list.getByRole('listitem').filter({ hasText: 'Vemora Family' }).last();
  await expect(taken).toContainText('Active');

  // "Edit" opens the provider's page again, this time to pay by another card for the subscription
  // that exists already.
  const change = await pay(page, () => list.getByRole('button', { name: 'Edit' }).click());
  await Promise.all([change.waitForEvent('close'), change.getByRole('button', { name: 'Pay' }).click()]);
  await expect(list).toContainText('4444');
  await taken.getByRole('button', { name: 'Cancel subscription' }).click();
  await page.getByRole('alertdialog').getByRole('button', { name: 'Yes' }).click();
  await expect(taken).toContainText('Canceled');
});
