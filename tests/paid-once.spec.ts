/*
 * Opens the same payment in two windows, settles it in one, and checks that the other doesn't take
 * the money again. An entry of cases holds the steps in which the payments differ, and the loop at
 * the end turns each into a test. The data is prepared before the windows open, and both must show
 * the button before anything is settled. The state that count reads is taken before and after
 * settling, and once more at the end.
 */
import type { Page } from '@playwright/test';
import type { Control } from './support/control';
import { expect, test } from './support/fixtures';

test.skip(({ isMobile }) => isMobile, 'the size of the page makes no difference');

const thread = (page: Page) => page.locator('#doctor-thread');
/**
 * Ignores buttons on hidden screens, which could make a click ambiguous or spoil the check that no
 * button is left.
 */
const payButton = (page: Page) =>
  page.getByRole('button', { name: /^(Pay with card|Proceed with payment)/ }).filter({ visible: true });

async function shareOf(control: Control, part: string): Promise<string> {
  const shares = await control.records('share');
  // Searches the whole record as text, names of fields included, and takes the first match. The
  // part must therefore occur in no earlier share; if it occurs in none, reading _id throws.
  return shares.find((share) => JSON.stringify(share).includes(part))!._id;
}

async function openThread(page: Page, name: string): Promise<void> {
  await page.getByText(name).first().click();
  await thread(page).getByRole('heading').first().waitFor();
}

async function pay(page: Page): Promise<void> {
  // Waits for the popup from before the click, so that a window that opens quickly isn't missed.
  const [provider] = await Promise.all([page.waitForEvent('popup'), payButton(page).click()]);
  await provider.getByRole('button', { name: 'Pay', exact: true }).click();
}

interface Case {
  prepare(control: Control): Promise<unknown>;
  /** opens the screen with the button that pays */
  open(page: Page): Promise<void>;
  /** what happens in the other window; by default the payment */
  settle?(page: Page): Promise<void>;
  /** resolves with a value that changes with each payment */
  count(control: Control): Promise<unknown>;
}

/**
 * Returns a function that reads the share anew at each call. It gives three fields together, so
 * one function serves payments that leave their trace in different places.
 */
const paymentsOf = (part: string) => async (control: Control) => {
  const share = (await control.records('share')).find((one) => JSON.stringify(one).includes(part))!;
  const { currentSubscription, ordavioAppointments, payments } = share;
  return { currentSubscription, ordavioAppointments, payments };
};

const request: Case = {
  prepare: async (control) => control.doctorWrites({ kind: 'payment', shareId: await shareOf(control, 'Martin') }),
  async open(page) {
    await openThread(page, 'Dr. Paul Martin');
    await thread(page).getByRole('button', { name: 'Accept' }).click();
  },
  count: paymentsOf('Martin'),
};

const cases: Record<string, Case> = {
  'a doctor’s request that was paid': request,
  'a request that was declined': {
    ...request,
    // Replaces the default payment: it leaves the payment screen for the thread, declines there,
    // and confirms in the dialog.
    async settle(page) {
      await page.goBack();
      await thread(page).getByRole('button', { name: 'Decline' }).click();
      await page.getByRole('alertdialog').getByRole('button', { name: 'Decline' }).click();
    },
  },
  'a consultation that was paid beforehand': {
    async prepare(control) {
      await control.change({ customData: { consultationEndTime: 86_400_000, patientVoucher: null } });
      // The new payment has to show up as a change from this single, long settled one.
      const last = { id: 'old', status: 2, settleDate: '2020-01-01T09:00:00.000Z' };
      await control.changeRecord('share', await shareOf(control, 'Petrov'), { payments: [last] });
    },
    async open(page) {
      await openThread(page, 'Dr. Ivan Petrov');
      await thread(page).getByRole('button', { name: 'Start consultation' }).click();
      await page.locator('#doctor-prepayment-help').getByRole('button', { name: 'Continue' }).click();
      await page.locator('#doctor-followup-period').getByRole('button', { name: 'Continue' }).click();
    },
    count: paymentsOf('Petrov'),
  },
  'an appointment by video that was paid': {
    prepare: async (control) =>
      control.doctorWrites({ kind: 'unpaidAppointment', shareId: await shareOf(control, 'Martin') }),
    async open(page) {
      await openThread(page, 'Dr. Paul Martin');
      // The pattern can match several buttons in the thread, and the last one is taken.
      await thread(page).getByRole('button', { name: /Pay/ }).last().click();
    },
    count: paymentsOf('Martin'),
  },
  'a doctor’s plan that was bought': {
    // Without a current subscription at the start, the purchase shows up as a change in what count
    // returns.
    prepare: async (control) =>
      control.changeRecord('share', await shareOf(control, 'Weber'), { currentSubscription: null }),
    async open(page) {
      await openThread(page, 'Dr. Anna Weber');
      await thread(page).getByRole('heading', { name: 'Dr. Anna Weber' }).getByRole('button').click();
      await page.getByRole('button', { name: 'Subscribe' }).click();
      await page.locator('#doctor-subscription-help').getByRole('button', { name: 'Continue' }).click();
    },
    count: paymentsOf('Weber'),
  },
  'a waiting case that was paid': {
    // This share is found by a word in its record and not by a doctor's name.
    prepare: async (control) =>
      control.changeRecord('share', await shareOf(control, 'isVemoraRequest'), {
        waitPaymentCase: true,
        currency: 'EUR',
      }),
    async open(page) {
      await openThread(page, 'Requesting a specialist');
      await thread(page).getByRole('button', { name: 'Proceed to payment' }).click();
    },
    count: paymentsOf('isVemoraRequest'),
  },
};

// An entry without settle gets pay itself, so the comparison with pay below tells payments from
// other ways of settling.
for (const [what, { count, open, prepare, settle = pay }] of Object.entries(cases))
  test(`${what} in another window isn’t paid here`, async ({ context, control, openHome, page }) => {
    await control.change({ answerTime: 0 });
    await prepare(control);
    // A page of the same context shares cookies and storage with the first, so both windows belong
    // to the same patient.
    const other = await context.newPage();
    for (const window of [page, other]) {
      await openHome(window, { hash: '#tabstrip-messages' });
      await open(window);
      await expect(payButton(window)).toBeVisible();
    }
    const before = await count(control);
    await settle(other);
    // Waits until the change has reached the service's records; otherwise the state taken next
    // could still be the old one.
    await expect.poll(() => count(control)).not.toEqual(before);
    const settled = await count(control);
    // The service notifies other windows only of payments. Any other change is noticed at the next press.
    if (settle !== pay) await payButton(page).click();
    await expect(page.getByRole('alertdialog')).toContainText('nothing left to pay');
    await page.getByRole('alertdialog').getByRole('button').click();
    await expect(payButton(page)).toHaveCount(0);
    // A second payment would have changed these values again.
    expect(await count(control)).toEqual(settled);
  });
