/*
 * Calls the application's own services inside the page and compares their results with what the
 * service has received. `clientOf` waits for these services and hands them to the test, which then
 * runs functions on them in the browser. Since a reload replaces the page's objects, the client is
 * fetched again after each one. The tests cover connections kept on the device, a doctor found by
 * code, and a voucher that comes with a cookie.
 */
import type { Page } from '@playwright/test';
import type { Services } from '../src/shell/services';
import { expect, test } from './support/fixtures';

interface ClientPage {
  vemo: { client: Pick<Services, 'doctorService' | 'shareService'>; customData: Services['user']['customData'] };
}

test.skip(({ isMobile }) => isMobile, 'the size of the page makes no difference');

/** Resolves with the application's services. It waits for those of features, which load once the page is idle. */
async function clientOf(page: Page) {
  await page.waitForFunction(() => (window as unknown as Partial<ClientPage>).vemo?.client.doctorService);
  // The result is a reference to an object that lives in the page, not a copy, so its methods can
  // be called there. It is of no use after a reload.
  return page.evaluateHandle(() => (window as unknown as ClientPage).vemo.client);
}

test('connections come from the device until there is something new, and then only that is read', async ({
  page,
  openHome,
  control,
}) => {
  const read = async () => {
    const client = await clientOf(page);
    const count = await client.evaluate(async ({ shareService }) => (await shareService.getShares()).length);
    // Counted after the shares have been read, so a request made for them is included. The number
    // covers the whole test and doesn't start again with a reload.
    return { count, requests: (await control.received('/api/v1/share/')).length };
  };
  const shares = await control.records('share');
  await openHome(page);
  expect(await read()).toEqual({ count: shares.length, requests: 1 });
  await page.reload();
  // Still 1 after the reload: the same connections came from the device without another request.
  expect(await read()).toEqual({ count: shares.length, requests: 1 });
  await control.addRecord('share', { associatedDoctor: { doctorId: 'new' } });
  await page.reload();
  // One more connection and one more request. It polls because the page may first give what it has
  // kept and learn of the new one a moment later.
  await expect.poll(read).toEqual({ count: shares.length + 1, requests: 2 });
  expect((await control.received('/api/v1/share/')).at(-1)!.url).toContain('/share/where/');
});

test('a doctor found by code is connected, with what must be paid first', async ({ page, openHome }) => {
  await openHome(page);
  const client = await clientOf(page);
  const [found, count] = await client.evaluate(async ({ doctorService }) => {
    // Read before connecting, as the base for the count at the end.
    const before = await doctorService.getDoctors();
    const { doctor } = await doctorService.readDoctorViewInfoByCode('koleva');
    await doctorService.connectDoctor(doctor!);
    const { displayName, isPendingPrepayment, doctorConsultationPrice } = doctor!;
    // Only plain values can leave the browser, so the needed fields are picked out of the doctor.
    return [{ displayName, isPendingPrepayment, doctorConsultationPrice }, before.length] as const;
  });
  expect(found).toEqual({
    displayName: 'Assoc. Prof. Maria Koleva',
    isPendingPrepayment: true,
    doctorConsultationPrice: { price: 70, sign: 'EUR' },
  });
  await page.reload();
  const countNow = async () =>
    (await clientOf(page)).evaluate(async ({ doctorService }) => {
      // Drops the list held in the page, so each attempt reads it again and can't repeat an old
      // count.
      doctorService.invalidateDoctors();
      return (await doctorService.getDoctors()).length;
    });
  await expect.poll(countNow).toBe(count + 1);
});

test('a partner’s link adds its voucher', async ({ page, openHome, context, baseURL }) => {
  // The cookie has to be there before the page opens, because nothing later in the test asks for
  // the voucher.
  await context.addCookies([{ name: 'appRequest-add-voucher', value: 'HEALTH-5', url: baseURL! }]);
  await openHome(page);
  await expect(page.getByText('The voucher was added successfully.')).toBeVisible();
  await expect(page.locator('#user-voucher')).toContainText('HEALTH-5');
  const voucher = await page.evaluate(() => (window as unknown as ClientPage).vemo.customData.patientVoucher);
  expect(voucher).toMatchObject({ voucherCode: 'HEALTH-5', remainingCount: 5 });
});
